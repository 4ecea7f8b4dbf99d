/*
 * Turns a list of transfers into transactions and adds them to the ledger, each in a block of its
 * time or among the waiting ones. Accounts get a purse on first use, which reads their unspent
 * outputs from the ledger once and is then kept up to date by hand as transfers take and add
 * outputs. Sides without an account are played by a fixed set of strangers. The transfers run in
 * the given order, so an account has to receive coins before it can pay. Amounts, fees and places
 * that look random are derived from hashes, so the same input gives the same chain.
 */
import { Refusal, type Transfer } from '../chain.ts';
import { hash160, scripts } from './addresses.ts';
import type { BitcoinLedger, Output } from './BitcoinLedger.ts';
import type { Descriptor } from './descriptor.ts';
import { type RawOutput, sha256d } from './rawTransaction.ts';

/** Addresses are used in turn and come round again after so many, since deriving them is slow. */
const ADDRESSES = [150, 50] as const;

/** What an account may spend, oldest first, and which of its addresses come next. */
class Purse {
  readonly unspent: Output[];
  /**
   * By chain: 0 for receiving, 1 for change.
   */
  readonly #next: [number, number] = [0, 0];

  constructor(
    ledger: BitcoinLedger,
    readonly descriptor: Descriptor,
  ) {
    const { single, derive } = descriptor;
    const used = single ? [single.script] : [];
    for (const chain of derive ? ([0, 1] as const) : []) {
      // Stops at the first address that nothing has touched. After 150 received payments that is
      // number 150, which nextScript wraps round to 0.
      for (; ; this.#next[chain]++) {
        const { script } = derive!(chain, this.#next[chain]);
        if (ledger.touching(script).length === 0) break;
        used.push(script);
      }
    }
    this.unspent = used.flatMap((own) =>
      ledger
        .touching(own)
        .flatMap(({ outputs }) => outputs.filter(({ script, spentBy }) => script === own && !spentBy)),
    );
  }

  nextScript(chain: 0 | 1): Buffer {
    const { single, derive } = this.descriptor;
    // An account with a single address gets its change there too. Otherwise the counter goes on
    // growing and only the remainder is derived: change number 50 uses address 0 again.
    return Buffer.from((single ?? derive!(chain, this.#next[chain]++ % ADDRESSES[chain])).script, 'hex');
  }
}

/** Writes transfers into the chain as wallets would have made them, but unsigned. */
export function addPast(
  ledger: BitcoinLedger,
  transfers: Transfer[],
  readDescriptor: (text: string) => Descriptor,
): void {
  const { coin, blocks } = ledger;
  const purses = new Map<string, Purse>();
  // One purse per text for the whole run; a second one would offer outputs that the first has
  // already spent.
  const purseOf = (text: string) => {
    if (!purses.has(text)) purses.set(text, new Purse(ledger, readDescriptor(text)));
    return purses.get(text)!;
  };
  const strangers = Array.from({ length: 64 }, (_, index) => {
    const hash = hash160(Buffer.from(`${coin.shortcut} stranger ${index}`));
    return coin.bech32 ? scripts.toWitness(0, hash) : scripts.toKeyHash(hash);
  });

  for (const { time, from, to, amount, token, inputs = 1 } of transfers) {
    if (token) throw new Refusal(`${coin.name} has no token.`);
    const height = time === undefined ? 0 : blocks.heightAt(time);
    // The revision grows with each add, so every transfer gets bytes of its own.
    const random = sha256d(Buffer.from(`${coin.shortcut} past ${ledger.revision}`));
    const stranger = (byte: number) => strangers[random[byte]! % strangers.length]!;
    // Between a fifth and nearly the whole of the coin's fee per 1,000 units of size. With one
    // input, a coin fee of 5,000 and a random byte of 0, it is 141 * 5,000 * 64 / 320,000 = 141;
    // with 255 it is 703.
    const feeFor = (count: number) =>
      BigInt(Math.ceil(((73 + 68 * count) * coin.fee * (64 + random[3]!)) / 320_000));
    const value = BigInt(amount);
    const [sender, receiver] = [from ? purseOf(from) : undefined, to ? purseOf(to) : undefined];

    let spent: Output[];
    let total = 0n;
    if (sender) {
      let count = 0;
      // Each further input raises the fee, so the goal is computed anew in every round. The inputs
      // field is a minimum: 3 takes three outputs even if one would do.
      while (count < inputs || total < value + feeFor(count)) {
        const output = sender.unspent[count++];
        if (!output) throw new Refusal(`${from} can't pay ${amount} at that time.`);
        total += output.value;
      }
      // Taken out of the purse, so that no later transfer spends them again.
      spent = sender.unspent.splice(0, count);
    } else {
      // Enough for the payment, the fee and a change of at least 100,000.
      total = value + feeFor(1) + 100_000n + BigInt(random.readUInt32BE(4) % 50_000_000);
      spent = [{ txid: random.toString('hex'), vout: 0, value: total, script: stranger(0).toString('hex') }];
    }

    // Each output travels with its owner, so that the pairs still match after the order is
    // reversed.
    const outputs: [RawOutput, Purse | undefined][] = [
      [{ value, script: receiver?.nextScript(0) ?? stranger(1) }, receiver],
    ];
    // When nothing is left over there is no change output.
    const change = total - value - feeFor(spent.length);
    if (change > 0n) outputs.push([{ value: change, script: sender?.nextScript(1) ?? stranger(2) }, sender]);
    if (random[8]! % 2) outputs.reverse();

    const raw = {
      ...ledger.head(),
      inputs: spent.map(({ txid, vout }) => ({
        txid,
        vout,
        script: Buffer.alloc(0),
        sequence: 0xffffffff,
        witness: [],
      })),
      outputs: outputs.map(([output]) => output),
      lockTime: 0,
    };
    const added = ledger.add(raw, spent, height ? blocks.before(height) : undefined);
    // The purse gets the ledger's own output objects, which makes them spendable by the next
    // transfers.
    for (const [index, [, owner]] of outputs.entries()) owner?.unspent.push(added.outputs[index]!);
  }
}
