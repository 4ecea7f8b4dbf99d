import { needRecords, readAddress, readAmount, readCount, readHeight, readId } from '../fields.ts';
import type { TallymoorUtxo, Utxo } from '../records.ts';
import { readPath } from './transformAddresses.ts';

/** Outputs that a payment can name: an address that was asked for itself has no path. */
export const transformAccountUtxo = (utxos: TallymoorUtxo[]): Utxo[] =>
  needRecords(utxos).flatMap((entry): Utxo[] => {
    const [txid, vout, amount, address] = [
      readId(entry.txid),
      readCount(entry.vout),
      readAmount(entry.value),
      readAddress(entry.address),
    ];
    const path = readPath(entry.path);
    if (!txid || vout === undefined || !amount || !address || (entry.path && !path)) return [];
    return [
      {
        txid,
        vout,
        amount,
        blockHeight: readHeight(entry.height) ?? -1,
        address,
        path: path as string,
        confirmations: readCount(entry.confirmations) ?? 0,
        coinbase: entry.coinbase === true || undefined,
      },
    ];
  });
