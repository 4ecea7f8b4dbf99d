/*
 * Predicts the weight before any signature exists, by unlocking the inputs with zero-filled
 * signatures of the usual length: 64 bytes for taproot, 71 for DER with its hash type.
 */
import { withLength } from '../bytes.ts';
import type { Coin } from './coins.ts';
import type { OwnInput } from './ownInput.ts';
import { unlock } from './signInput.ts';
import { serializeWithoutWitness, type Transaction } from './transaction.ts';

/** What the transaction will weigh once it is signed, four for each byte outside of a witness. */
export const estimateWeight = (coin: Coin, tx: Transaction, owners: OwnInput[]): number => {
  const signed = owners.map((owner) =>
    unlock(coin, owner.publicKey, owner, new Uint8Array(owner.kind === 'taproot' ? 64 : 71)),
  );
  const inputs = tx.inputs.map((input, i) => ({ ...input, script: signed[i]!.script }));
  const items = signed.flatMap(({ witness }) => witness);
  // Marker and flag take two bytes, and the item count of each input one more, so two inputs add
  // 4.
  const counts = items.length > 0 ? 2 + signed.length : 0;
  const witnessSize = items.reduce((size, item) => size + withLength(item).length, counts);
  return 4 * serializeWithoutWitness(coin, { ...tx, inputs }).length + witnessSize;
};
