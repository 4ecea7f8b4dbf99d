/*
 * Converts between the script of a ticket commitment and its hash, amount and address. Unless
 * validation is off, hashes from all given sources are compared first. The hash is then the hub of
 * the derived fields: it comes from the output or else the address, and output and address are
 * made from it. The amount is present only when given.
 */
import { BufferWriter } from '../BufferWriter.ts';
import { decodeAddress, encodeAddress } from '../bs58check.ts';
import { type Bytes, equalBytes, plain } from '../bytes.ts';
import { decred, type Network } from '../networks.ts';
import { OPS } from '../script/index.ts';
import { assertBytes, assertSource, createPayment, type PaymentForm } from './payment.ts';

/**
 * One opcode, one length byte, 20 bytes of hash, 8 of amount and 2 of limits.
 */
const LENGTH = 32;

function writeCommitment(hash: Bytes, amount: string): Bytes {
  const writer = new BufferWriter(new Uint8Array(LENGTH));
  writer.writeUInt8(OPS.OP_RETURN!);
  // The push covers all that follows these first two bytes, so 30.
  writer.writeUInt8(LENGTH - 2);
  writer.writeSlice(hash);
  writer.writeUInt64(amount);
  // Limits on the fees of the vote and of a revocation
  writer.writeSlice(Uint8Array.of(0x00, 0x58));
  return writer.bytes;
}

function readAddress(text: string, network: Network): Bytes {
  const { version, hash } = decodeAddress(text, network);
  // Only key hash addresses pass; one for a script hash is refused.
  if (version !== network.pubKeyHash) throw new TypeError('Invalid version or Network mismatch');
  return hash;
}

/** The output of a Decred ticket purchase that says where the reward goes. */
export const sstxcommitment: PaymentForm = (fields, { validate = true } = {}) => {
  assertSource(fields, ['address', 'amount', 'hash', 'output']);
  assertBytes(fields.hash, 20);
  assertBytes(fields.output);
  const { address, amount, output, network = decred } = fields;
  if (amount !== undefined && !/^\d+$/.test(amount))
    throw new TypeError('Expected an amount in decimal digits');

  const fromAddress = validate && address !== undefined ? readAddress(address, network) : undefined;
  if (validate) {
    if (output && (output.length !== LENGTH || output[0] !== OPS.OP_RETURN)) {
      throw new TypeError('sstxcommitment output is invalid');
    }
    // Bytes 2 to 21 of the output are the hash. Absent sources drop out, so a single one has
    // nothing to contradict.
    const [first, ...others] = [fromAddress, fields.hash, output?.subarray(2, 22)].filter((hash) => !!hash);
    if (others.some((hash) => !equalBytes(hash, first!))) throw new TypeError('Hash mismatch');
  }
  return createPayment({ name: 'sstxcommitment', network }, fields, {
    hash: () => {
      // A copy, so later changes to the output don't reach the hash.
      if (output) return plain(output).slice(2, 22);
      return address === undefined ? undefined : readAddress(address, network);
    },
    output: ({ hash }) => (hash && amount !== undefined ? writeCommitment(hash, amount) : undefined),
    address: ({ hash }) => hash && encodeAddress(hash, network.pubKeyHash, network),
  });
};
