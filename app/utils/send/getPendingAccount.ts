/*
 * Predicts the coins and balance of a bitcoin-like account right after a payment: the inputs go,
 * the cost comes off, and outputs that `findOwnAddress` recognises come back. A replacement,
 * marked by `prevTxid`, changes the balance by its fee difference and swaps the old transaction's
 * outputs for its own.
 */
import type { AccountAddress, TxOutputType, Utxo } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { TxToSign } from '../../state/wallet/SendState.ts';
import { Decimal } from '../amount/Decimal.ts';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';

/** The account's own address behind an input or an output. */
export const findOwnAddress = (
  { addresses }: Account,
  { address, address_n }: Pick<TxOutputType, 'address' | 'address_n'>,
): AccountAddress | undefined => {
  const { change = [], used = [], unused = [] } = addresses ?? {};
  // The last two steps of a five-step path are enough to match within one account: a path ending
  // in 1 and 5 gives `/1/5`.
  const end = address_n && `/${address_n[3]}/${address_n[4]}`;
  return [...change, ...used, ...unused].find((own) =>
    end ? own.path.endsWith(end) : own.address === address,
  );
};

/**
 * A bitcoin-like account as it is after a payment, until the backend says so too. Nothing when a refresh has
 * already seen the payment: it would be taken off twice.
 */
export const getPendingAccount = (account: Account, tx: TxToSign, txid: string): Account | undefined => {
  const { utxo = [] } = account;
  const { prevTxid, transaction } = tx;
  const spent = new Set(transaction.inputs.map(({ prev_hash, prev_index }) => `${prev_hash}:${prev_index}`));
  const unspent = utxo.filter((output) => !spent.has(`${output.txid}:${output.vout}`));
  const hasInputs = utxo.length - unspent.length === spent.size;
  if (utxo.some((output) => output.txid === txid) || !(prevTxid || hasInputs)) return undefined;

  let balance = new Decimal(account.availableBalance).minus(tx.feeDifference ?? tx.totalSpent);
  const added = transaction.outputs.flatMap((output, vout): Utxo[] => {
    const own = findOwnAddress(account, output);
    if (!own) return [];
    const { address, path } = own;
    const { amount = '0' } = output;
    // `totalSpent` includes a payment to an own address, so that part is given back. From 1000,
    // sending 300 to oneself with a fee of 10 leaves 1000 - 310 + 300 = 990.
    if (!prevTxid && output.address) balance = balance.plus(amount);
    const isKept = (old: Utxo) => old.txid === prevTxid && old.address === address && old.vout === vout;
    // A replacement's output is added only if the old transaction's output at the same index and
    // address was still unspent in the list.
    if (prevTxid && !utxo.some(isKept)) return [];
    return [{ txid, vout, address, path, amount, blockHeight: 0, confirmations: 0 }];
  });

  const availableBalance = balance.toFixed();
  return {
    ...account,
    availableBalance,
    formattedBalance: formatNetworkAmount(availableBalance, account.symbol),
    utxo: [...added, ...unspent.filter((output) => output.txid !== prevTxid)],
  };
};
