/*
 * Turns an indexer's untyped answer into a typed transaction, field by field. A field that can't
 * be read becomes undefined, and a transfer without its essential parts is dropped, but the
 * transaction itself survives as long as it has an id. Inputs and outputs come back as lists even
 * when the answer has none, so callers can go through them without a check.
 */
import {
  type Fields,
  readAddress,
  readAmount,
  readCount,
  readHeight,
  readHex,
  readId,
  readRecord,
  readRecords,
  readText,
} from '../fields.ts';
import type {
  EthereumSpecific,
  TallymoorTokenTransfer,
  TallymoorTransaction,
  TallymoorTxEntry,
} from '../records.ts';
import { readTokenFields } from './transformTokenInfo.ts';

const isText = (value: unknown) => typeof value === 'string';

/**
 * The position in the list stands in for a missing `n`. One address that isn't text voids the
 * whole list, while unreadable text keeps its place: if it were dropped, an output of two
 * addresses would look like one that belongs to a single owner.
 */
const readEntry = (entry: Fields, index: number): TallymoorTxEntry => ({
  n: readCount(entry.n) ?? index,
  txid: readId(entry.txid),
  vout: readCount(entry.vout),
  // A note to the chain stands here as well, in its sender's words.
  addresses:
    Array.isArray(entry.addresses) && entry.addresses.every(isText)
      ? entry.addresses.map((address) => readText(address) ?? '')
      : undefined,
  isAddress: entry.isAddress === true,
  value: readAmount(entry.value),
  hex: readHex(entry.hex),
  coinbase: readText(entry.coinbase),
  sequence: readCount(entry.sequence),
});

/**
 * Gives a list of one or none, which the caller's `flatMap` joins, so a bad transfer vanishes
 * without leaving a gap.
 */
const readTransfer = (transfer: Fields): TallymoorTokenTransfer[] => {
  // An NFT's transfer has its id in the place of an amount.
  if ((transfer.type ?? transfer.standard ?? 'ERC20') !== 'ERC20') return [];
  const token = readTokenFields(transfer);
  const [from, to, contract, value] = [
    readAddress(transfer.from),
    readAddress(transfer.to),
    readAddress(transfer.token),
    readAmount(transfer.value),
  ];
  // A value of '0' is text and therefore passes; only a missing or unreadable one drops the
  // transfer.
  return token && from && to && contract && value ? [{ ...token, from, to, token: contract, value }] : [];
};

/**
 * A status other than -1, 0 or 1 becomes undefined, and so isn't taken for a failure.
 */
const readEthereumSpecific = (value: unknown): EthereumSpecific | undefined => {
  const specific = readRecord(value);
  return (
    specific && {
      status: [-1, 0, 1].find((status) => status === readHeight(specific.status)),
      nonce: readCount(specific.nonce),
      gasLimit: readCount(specific.gasLimit),
      gasUsed: readCount(specific.gasUsed),
      gasPrice: readAmount(specific.gasPrice),
      data: readHex(specific.data),
    }
  );
};

/** A transaction as the indexer sends it, with only those fields that are what they should be; none without id. */
export const readTransaction = (
  value: unknown,
): (TallymoorTransaction & Required<Pick<TallymoorTransaction, 'vin' | 'vout'>>) | undefined => {
  const tx = readRecord(value);
  const txid = readId(tx?.txid);
  if (!tx || !txid) return undefined;
  return {
    txid,
    vin: readRecords(tx.vin).map(readEntry),
    vout: readRecords(tx.vout).map(readEntry),
    value: readAmount(tx.value),
    fees: readAmount(tx.fees),
    blockTime: readCount(tx.blockTime),
    blockHeight: readHeight(tx.blockHeight),
    blockHash: readId(tx.blockHash),
    lockTime: readCount(tx.lockTime),
    hex: readHex(tx.hex),
    tokenTransfers: readRecords(tx.tokenTransfers).flatMap(readTransfer),
    ethereumSpecific: readEthereumSpecific(tx.ethereumSpecific),
  };
};
