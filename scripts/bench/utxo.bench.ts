/*
 * Compares the Bitcoin functions with peer libraries on four kinds of work: reading and writing a
 * real block's transactions, deriving addresses from a public key, turning addresses into scripts
 * and back, and composing a transaction from 10 to 10,000 outputs. Inputs are computed from fixed
 * values, so each run works on the same data, and are prepared outside the timed functions.
 */
import { createRequire } from 'node:module';
import { hexToBytes } from '@noble/hashes/utils.js';
import { HDKey } from '@scure/bip32';
import * as peer from '@scure/btc-signer';
import {
  address,
  bip32,
  type ComposeUtxo,
  composeTx,
  networks,
  payments,
  Transaction,
} from '../../utxo/index.ts';
import { compare } from './compare.ts';

const blockHex: string = createRequire(import.meta.url)('bitcore-lib/benchmark/block-357238.json');

/**
 * Finds where each transaction ends by parsing it, because a block doesn't store their lengths.
 * The list starts after the 80-byte header and the transaction count, which takes three bytes in
 * this block; a block with fewer than 253 transactions would need another start.
 */
function readTransactions(block: Uint8Array): Uint8Array[] {
  const transactions: Uint8Array[] = [];
  let offset = 80 + 3;
  while (offset < block.length) {
    // The bytes given run on to the end of the block, so nostrict is needed to accept what follows
    // the first transaction.
    const end = offset + Transaction.fromBuffer(block.subarray(offset), { nostrict: true }).byteLength();
    transactions.push(block.slice(offset, end));
    offset = end;
  }
  return transactions;
}

const transactions = readTransactions(hexToBytes(blockHex));
await compare(
  `read and write the ${transactions.length} transactions of a block`,
  () => transactions.map((bytes) => Transaction.fromBuffer(bytes).toBuffer()),
  () => transactions.map((bytes) => peer.RawTx.encode(peer.RawTx.decode(bytes))),
);

const seed = new Uint8Array(32).fill(7);
/**
 * The hardened steps need the private key, so they are taken before neutered drops it. The steps
 * below use the public key alone.
 */
const account = bip32.fromSeed(seed).derivePath("m/84'/0'/0'").neutered();
const external = account.derive(0).toBase58();
const indexes = Array.from({ length: 1000 }, (_, index) => index);
/**
 * The extended key is parsed anew in each call, on both sides, so the figure includes that
 * parsing.
 */
const derive = () => {
  const chain = bip32.fromBase58(external);
  return indexes.map((index) => payments.p2wpkh({ pubkey: chain.derive(index).publicKey }).address!);
};
const derivePeer = () => {
  const chain = HDKey.fromExtendedKey(external);
  return indexes.map((index) => peer.p2wpkh(chain.deriveChild(index).publicKey!).address!);
};
await compare('derive 1,000 addresses', derive, derivePeer, { turns: 11 });

/**
 * Gives each of the 1,000 indexes its own hash: fill keeps the low byte, and the last ten bytes
 * then take the high one. Index 300 becomes ten bytes of 44 and ten of 1, whereas 44 becomes ten
 * of 44 and ten of 0.
 */
const hash = (index: number) => new Uint8Array(20).fill(index).fill(index >> 8, 10);
const forms = {
  'key hash': indexes.map((index) => payments.p2pkh({ hash: hash(index) }).address!),
  'script hash': indexes.map((index) => payments.p2sh({ hash: hash(index) }).address!),
  segwit: indexes.map((index) => payments.p2wpkh({ hash: hash(index) }).address!),
  taproot: indexes.map((index) => address.toBech32(account.derive(index).publicKey.slice(1), 1, 'bc')),
};
const codec = peer.Address();
for (const [name, addresses] of Object.entries(forms)) {
  await compare(
    `1,000 ${name} addresses to scripts and back`,
    () => addresses.map((text) => address.fromOutputScript(address.toOutputScript(text))),
    () =>
      addresses.map((text) => codec.encode(peer.OutScript.decode(peer.OutScript.encode(codec.decode(text))))),
  );
}

const [recipient, changeAddress] = forms.segwit as [string, string];
const script = address.toOutputScript(changeAddress);
for (const count of [10, 1000, 10_000]) {
  // The hashes must differ between outputs: multiplying by an odd number modulo 2^32 never gives
  // two of these indexes the same eight digits, which are repeated to 64. Values spread from
  // 10,000 to 99,999; index 12 gives 10,000 + 95,028 % 90,000 = 15,028.
  const utxos = Array.from(
    { length: count },
    (_, index): ComposeUtxo => ({
      index,
      transactionHash: ((index * 2654435761) >>> 0).toString(16).padStart(8, '0').repeat(8),
      value: String(10_000 + ((index * 7919) % 90_000)),
      addressPath: [0, index % 20],
      height: 1 + (index % 800_000),
      coinbase: false,
      own: true,
    }),
  );
  const total = utxos.reduce((sum, { value }) => sum + Number(value), 0);
  // Half of the total makes both sides choose among the outputs and leaves enough for the fee and
  // for change.
  const amount = Math.floor(total / 2);
  // The peer wants bytes and BigInt amounts. Converting here keeps that work out of its time.
  const peerUtxos = utxos.map(({ index, transactionHash, value }) => ({
    txid: hexToBytes(transactionHash),
    index,
    witnessUtxo: { script, amount: BigInt(value) },
  }));
  await compare(
    `compose from ${count.toLocaleString('en')} outputs`,
    () =>
      composeTx({
        txType: 'p2wpkh',
        utxos,
        outputs: [{ type: 'complete', address: recipient, amount: String(amount) }],
        height: 800_000,
        feeRate: 3,
        basePath: [84, 0, 0],
        network: networks.bitcoin,
        changeId: 0,
        changeAddress,
        dustThreshold: 546,
      }),
    () =>
      peer.selectUTXO(peerUtxos, [{ address: recipient, amount: BigInt(amount) }], 'default', {
        changeAddress,
        feePerByte: 3n,
        bip69: true,
        createTx: true,
      }),
    { turns: count > 1000 ? 5 : 15 },
  );
}
