import type { AccountTransaction, Utxo } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { RbfOutput, RbfParams } from '../../state/wallet/WalletTransaction.ts';
import { formatAmount } from '../amount/formatAmount.ts';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';
import { encodeErc20Transfer } from './ethereumFields.ts';
import { hexToText, readOpReturnScript } from './outputData.ts';
import { txFeeRate } from './txFeeRate.ts';
import { isTxPending } from './txStatus.ts';

type TxEntry = AccountTransaction['details']['vout'][number];
type Address = NonNullable<Account['addresses']>['change'][number];

/** An output with several addresses belongs to none of them. */
const findAddress = (addresses: readonly Address[], { addresses: [only, ...others] = [] }: TxEntry) =>
  others.length ? undefined : addresses.find(({ address }) => address === only);

/** From the script: the text that the backend shows in its place has lost bytes. */
const readData = ({ hex = '', value = '0' }: TxEntry): RbfOutput[] => {
  const dataHex = readOpReturnScript(hex);
  return dataHex && value === '0' ? [{ type: 'opreturn', dataHex, dataAscii: hexToText(dataHex) }] : [];
};

const getBitcoinParams = (transaction: AccountTransaction, account: Account): RbfParams | undefined => {
  const { rbf, details, txid, fee } = transaction;
  // Without the size, the old fee rate isn't known, and a replacement has to pay more.
  if (!rbf || !details?.size) return undefined;
  const { change = [], used = [], unused = [] } = account.addresses ?? {};
  const own = [...change, ...used, ...unused];

  const utxo = details.vin.flatMap((input): Utxo[] => {
    const address = findAddress(own, input);
    if (!address || !input.txid || !input.value) return [];
    return [
      {
        amount: input.value,
        txid: input.txid,
        vout: input.vout ?? 0,
        address: address.address,
        path: address.path,
        blockHeight: 0,
        confirmations: 0,
        required: true,
      },
    ];
  });

  let changeAddress: Address | undefined;
  const outputs = details.vout.flatMap((output): RbfOutput[] => {
    if (!output.isAddress) return readData(output);
    const { addresses: [address, ...others] = [], value: amount } = output;
    if (!address || others.length || !amount) return [];
    const formattedAmount = formatNetworkAmount(amount, account.symbol);
    const ownChange = findAddress(change, output);
    changeAddress = ownChange ?? changeAddress;
    return [{ type: ownChange ? 'change' : 'payment', address, amount, formattedAmount }];
  });

  // Without the inputs of others, this account alone would pay their outputs too.
  if (!utxo.length || utxo.length < details.vin.length) return undefined;
  // An output that can't be rebuilt would be lost with the replacement.
  if (!outputs.length || outputs.length < details.vout.length) return undefined;
  const feeRate = txFeeRate(transaction);
  return { txid, utxo, outputs, changeAddress, feeRate, baseFee: Number.parseInt(fee, 10) };
};

const getEthereumParams = (transaction: AccountTransaction, account: Account): RbfParams | undefined => {
  const { ethereumSpecific, tokens, details, txid } = transaction;
  if (!ethereumSpecific) return undefined;
  const { data, nonce, gasLimit, gasPrice = '0' } = ethereumSpecific;
  const [output] = details.vout;
  const [to] = output?.addresses ?? [];
  if (!to) return undefined;
  const value = output?.value ?? '0';
  // Any other call that moves tokens, a swap for one, has to stay the call that it is.
  const token = tokens.find(
    (transfer) =>
      value === '0' &&
      transfer.address.toLowerCase() === to.toLowerCase() &&
      data?.toLowerCase() === encodeErc20Transfer(transfer.to, transfer.amount),
  );
  return {
    txid,
    utxo: [],
    outputs: [
      token
        ? {
            type: 'payment',
            address: token.to,
            token: token.address,
            amount: token.amount,
            formattedAmount: formatAmount(token.amount, token.decimals),
          }
        : {
            type: 'payment',
            address: to,
            amount: value,
            formattedAmount: formatNetworkAmount(value, account.symbol),
          },
    ],
    ethereumGasLimit: gasLimit,
    ethereumNonce: nonce,
    ethereumData: data?.startsWith('0x') ? data.slice(2) : '',
    feeRate: formatAmount(gasPrice, 9),
    baseFee: 0,
  };
};

/** What it takes to replace a transaction of the account's own that is still pending. */
export const getRbfParams = (transaction: AccountTransaction, account: Account): RbfParams | undefined => {
  const { type } = transaction;
  if (type === 'recv' || type === 'unknown' || !isTxPending(transaction)) return undefined;
  switch (account.networkType) {
    case 'bitcoin':
      return getBitcoinParams(transaction, account);
    case 'ethereum':
      return getEthereumParams(transaction, account);
    default:
      return undefined;
  }
};
