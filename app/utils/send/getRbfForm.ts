import type { Account } from '../../state/wallet/Account.ts';
import type { SendFormValues, SendOption, SendOutput } from '../../state/wallet/SendState.ts';
import type { RbfParams, TransactionMap, WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { getAccountTransactions } from '../account/getAccountTransactions.ts';
import { Decimal } from '../amount/Decimal.ts';
import { networkAmountToBaseUnits } from '../amount/formatNetworkAmount.ts';
import { collectChainedTxs } from '../transaction/collectChainedTxs.ts';
import { getSpendableEther } from './getSpendableEther.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from './SEND_FORM_DEFAULTS.ts';
import { findAccountToken } from './singleOutput.ts';

export const getRbfOptions = (finalize: boolean): SendOption[] =>
  finalize ? ['broadcast'] : ['bitcoinRBF', 'broadcast'];

/** The old inputs come first. Nodes let a replacement add only what is confirmed. */
const withInputsBack = (account: Account, { utxo, changeAddress }: RbfParams): Account => {
  const { addresses } = account;
  const isInput = (output: (typeof utxo)[number]) =>
    utxo.some(({ txid, vout }) => txid === output.txid && vout === output.vout);
  return {
    ...account,
    utxo: [...utxo, ...(account.utxo ?? []).filter((output) => output.blockHeight > 0 && !isInput(output))],
    addresses: addresses && changeAddress ? { ...addresses, change: [changeAddress] } : addresses,
  };
};

/** What the replaced payment holds back is free for its replacement. What is on its way in can't pay for it. */
const withAmountBack = (
  account: Account,
  transactions: TransactionMap,
  { outputs: [output] }: RbfParams,
  fee: string,
): Account => {
  if (output?.type !== 'payment') return account;
  const token = findAccountToken(account.tokens, output.token);
  const freed = Decimal.sum(account.availableBalance, fee, output.token ? 0 : output.amount).toFixed();
  return {
    ...account,
    availableBalance: getSpendableEther(
      { ...account, availableBalance: freed },
      getAccountTransactions(transactions, account),
    ),
    tokens: account.tokens.map((known) =>
      known === token
        ? { ...known, balance: Decimal.sum(known.balance ?? 0, output.formattedAmount).toFixed() }
        : known,
    ),
  };
};

/** The values of a fee bump's form, and the account as it would be without the replaced transaction. */
export const getRbfForm = (
  { fee, symbol, rbfParams }: WalletTransaction & { rbfParams: RbfParams },
  account: Account,
  transactions: TransactionMap,
  finalize: boolean,
): { account: Account; formValues: SendFormValues } => {
  // Payments of the user's other accounts go too, and a payment between two of them counts once.
  const chained = new Map(
    collectChainedTxs(rbfParams.txid, transactions).flatMap(({ txs }) =>
      txs.map((tx) => [tx.txid, tx.fee] as const),
    ),
  );
  const chainedFee = Number(networkAmountToBaseUnits(Decimal.sum(0, ...chained.values()).toFixed(), symbol));
  const outputs = rbfParams.outputs.flatMap((output): SendOutput[] => {
    if (output.type === 'change') return [];
    if (output.type === 'opreturn') return [output];
    const { address, formattedAmount: amount, token = null } = output;
    return [{ ...EMPTY_PAYMENT_OUTPUT, address, amount, token }];
  });
  return {
    account:
      account.networkType === 'bitcoin'
        ? withInputsBack(account, rbfParams)
        : withAmountBack(account, transactions, rbfParams, networkAmountToBaseUnits(fee, symbol)),
    formValues: {
      ...SEND_FORM_DEFAULTS,
      outputs,
      options: getRbfOptions(finalize),
      ethereumDataHex: rbfParams.ethereumData ?? '',
      rbfParams: { ...rbfParams, chainedFee },
    },
  };
};
