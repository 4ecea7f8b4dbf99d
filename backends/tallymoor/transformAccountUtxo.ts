import type { TallymoorUtxo, Utxo } from '../records.ts';

export const transformAccountUtxo = (utxos: TallymoorUtxo[]): Utxo[] =>
  utxos.map(({ txid, vout, value, height, address, path, confirmations, coinbase }) => ({
    txid,
    vout,
    amount: value,
    blockHeight: height,
    address,
    path,
    confirmations,
    coinbase,
  }));
