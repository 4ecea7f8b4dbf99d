/*
 * Turns a signed transaction in hex into the row that its sender's history, or a paid account's,
 * can show before any server lists it. The network type picks the reader: one for the ledger's
 * payments, one for Bitcoin's inputs and outputs, one for Ethereum's fields. What they read goes
 * to the describing functions of the connect library, together with the descriptor whose view is
 * wanted. Bitcoin's inputs name only the outputs they spend, so their addresses and values come
 * from the sender's coins and earlier rows.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import {
  type AccountTransaction,
  describeIndexedTransaction,
  describeLedgerTransaction,
} from '@orvel/connect';
import { address, Transaction } from '@orvel/utxo';
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { BITCOIN_FORMATS } from '../../tables/BITCOIN_FORMATS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { networkAmountToBaseUnits } from '../amount/formatNetworkAmount.ts';
import { encodeErc20Transfer } from '../transaction/ethereumFields.ts';
import { hexToText, readOpReturnScript } from '../transaction/outputData.ts';
import { readEthereumTx } from '../transaction/readEthereumTx.ts';
import { readLedgerPayment } from '../transaction/readLedgerPayment.ts';
import { RIPPLE_EPOCH } from '../transaction/toWalletTransaction.ts';
import { toChecksumAddress } from '../validation/ethereumAddress.ts';
import { getTxid } from './getTxid.ts';
import { findAccountToken } from './singleOutput.ts';

type Entry = AccountTransaction['details']['vin'][number];

/** What is known of an output that a payment spends: its replacement spends it again. */
const findSpent = (
  { utxo = [], symbol }: Account,
  rows: readonly WalletTransaction[],
  txid: string,
  vout: number,
): Pick<Entry, 'addresses' | 'value'> => {
  // Matches coins and inputs alike, as both name an output by its txid and index.
  const isSpent = (entry: { txid?: string; vout?: number }) => entry.txid === txid && entry.vout === vout;
  const unspent = utxo.find(isSpent);
  if (unspent) return { addresses: [unspent.address], value: unspent.amount };
  // A coin that is already spent is gone from the list, but a row still tells of it: the
  // transaction that made it, among its outputs, or another one that spent it, among its inputs.
  // Rows hold amounts in the coin's unit, so these are converted, while a coin's amount is taken
  // as it is.
  for (const row of rows) {
    const entry =
      row?.txid === txid ? row.details.vout.find(({ n }) => n === vout) : row?.details.vin.find(isSpent);
    if (entry?.value)
      return { addresses: entry.addresses, value: networkAmountToBaseUnits(entry.value, symbol) };
  }
  // Without a value, the fee can't be worked out either: describeBitcoin then gives '0'.
  return {};
};

const readScript = (
  script: Uint8Array,
  symbol: Account['symbol'],
): Pick<Entry, 'addresses' | 'isAddress' | 'hex'> => {
  const hex = bytesToHex(script);
  // Data comes first, since such a script has no address and would end in the catch below, without
  // its text.
  const data = readOpReturnScript(hex);
  if (data !== undefined) return { addresses: [`OP_RETURN (${hexToText(data)})`], isAddress: false, hex };
  try {
    return { addresses: [address.fromOutputScript(script, BITCOIN_FORMATS[symbol])], isAddress: true };
  } catch {
    return { isAddress: false, hex };
  }
};

const sum = (entries: Entry[]) => Decimal.sum(0, ...entries.map(({ value = 0 }) => value));

const describeBitcoin = (hex: string, sender: Account, rows: readonly WalletTransaction[]) => {
  const { ins, outs, locktime } = Transaction.fromHex(hex, { network: BITCOIN_FORMATS[sender.symbol] });
  const vin = ins.map(({ hash, index: vout, sequence }, n): Entry => {
    // A transaction holds the hash in the reverse of the order in which txids are written. The
    // copy leaves the parsed input as it was.
    const txid = bytesToHex(hash.toReversed());
    return { n, txid, vout, sequence, isAddress: true, ...findSpent(sender, rows, txid, vout) };
  });
  const vout = outs.map(
    ({ value, script }, n): Entry => ({
      n,
      value: String(value),
      ...readScript(script, sender.symbol),
    }),
  );
  // What goes in less what comes out: inputs of 50000 and outputs of 30000 and 19000 leave 1000.
  // One unknown input would make the difference too small or even negative, so '0' stands for it.
  const fees = vin.every(({ value }) => value) ? sum(vin).minus(sum(vout)).toFixed() : '0';
  return { vin, vout, fees, lockTime: locktime, hex };
};

/** Of a call of a token's `transfer`. */
const readTransfer = (from: string, to: string, data: string, tokens: Account['tokens']) => {
  const token = findAccountToken(tokens, to);
  // After 0x come 8 digits of the selector and 24 of padding, which makes 34 characters. The next
  // 40 are the address, and the rest is the amount.
  const [receiver, amount] = [`0x${data.slice(34, 74)}`, data.slice(74)];
  // Encoding both again and comparing proves selector, padding and length at once. An empty amount
  // has to be caught before, as BigInt can't read a bare 0x.
  if (!token || !amount || data !== encodeErc20Transfer(receiver, `0x${amount}`)) return [];
  const { name, symbol, decimals } = token;
  const value = String(BigInt(`0x${amount}`));
  return [{ name, symbol, decimals, token: to, from, to: toChecksumAddress(receiver), value }];
};

const describeEthereum = (hex: string, { tokens }: Account) => {
  const { from, to, value, data, nonce, gasPrice, gasLimit } = readEthereumTx(hex);
  // A transaction without a receiver creates a contract, and gets no description.
  if (!to) return undefined;
  return {
    vin: [{ n: 0, addresses: [from], isAddress: true }],
    vout: [{ n: 0, addresses: [to], isAddress: true, value }],
    value,
    fees: new Decimal(gasPrice).times(gasLimit).toFixed(),
    tokenTransfers: readTransfer(from, to, data, tokens),
    ethereumSpecific: { status: -1, nonce, gasPrice, gasLimit, data },
  };
};

/**
 * A signed transaction as a server will list it for its sender, or for the owner of another account that it pays.
 * Nothing when it can't be read, or has nothing to do with them.
 */
export const describePayment = (
  hex: string,
  sender: Account,
  rows: readonly WalletTransaction[],
  { descriptor, addresses }: Pick<Account, 'descriptor' | 'addresses'> = sender,
): Pick<RecentPayment, 'tx' | 'sequence'> | undefined => {
  try {
    const txid = getTxid(hex, sender);
    const blockTime = Math.floor(Date.now() / 1000);
    // The ledger counts its seconds from a later start than Unix time does, hence the subtraction.
    // Its sequence is handed on beside the row.
    if (sender.networkType === 'ripple') {
      const payment = readLedgerPayment(hex);
      const date = blockTime - RIPPLE_EPOCH;
      const tx =
        payment &&
        describeLedgerTransaction(descriptor, { ...payment, TransactionType: 'Payment', hash: txid, date });
      return tx?.type === 'unknown' ? undefined : tx && { tx, sequence: payment.Sequence };
    }
    // Inputs are looked up with the sender even when the row is for another owner, because the
    // coins spent are the sender's.
    const details =
      sender.networkType === 'bitcoin' ? describeBitcoin(hex, sender, rows) : describeEthereum(hex, sender);
    const tx =
      details &&
      describeIndexedTransaction(descriptor, addresses, { txid, blockHeight: -1, blockTime, ...details });
    return tx?.type === 'unknown' ? undefined : tx && { tx };
  } catch {
    return undefined;
  }
};
