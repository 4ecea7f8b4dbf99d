import { needRecords, readAddress, readAmount, readCount, readHeight, readId } from '../fields.ts';
import type { TallymoorUtxo, Utxo } from '../records.ts';
import { readPath } from './transformAddresses.ts';

/** Outputs that a payment can name. Those of an address that was asked for itself need neither address nor path. */
export const transformAccountUtxo = (utxos: TallymoorUtxo[]): Utxo[] =>
  needRecords(utxos).flatMap((entry): Utxo[] => {
    const [txid, vout, amount] = [readId(entry.txid), readCount(entry.vout), readAmount(entry.value)];
    const [address, path] = [readAddress(entry.address), readPath(entry.path)];
    if (!txid || vout === undefined || !amount) return [];
    if ((entry.address && !address) || (entry.path && !path)) return [];
    return [
      {
        txid,
        vout,
        amount,
        blockHeight: readHeight(entry.height) ?? -1,
        address: address as string,
        path: path as string,
        confirmations: readCount(entry.confirmations) ?? 0,
        coinbase: entry.coinbase === true || undefined,
      },
    ];
  });
