/*
 * Makes the payment for an OP_RETURN output, from its data pieces or from a finished script.
 * Whichever of the two is missing is derived from the other.
 */
import { type Bytes, equalBytes } from '../bytes.ts';
import { bitcoin } from '../networks.ts';
import { type Chunk, compile, decompile, OPS } from '../script/index.ts';
import { assertBytes, assertSource, createPayment, type PaymentForm } from './payment.ts';

const isBytes = (chunk: Chunk): chunk is Bytes => typeof chunk !== 'number';

/** An output that carries data and no money. */
export const embed: PaymentForm = (fields, { validate = true } = {}) => {
  assertSource(fields, ['data', 'output']);
  assertBytes(fields.output);
  for (const item of fields.data ?? []) assertBytes(item);
  const { data, output, network = bitcoin } = fields;

  if (validate && output) {
    const [opcode, ...pushes] = decompile(output);
    // Number chunks are opcodes, so a script with one after OP_RETURN is refused.
    if (opcode !== OPS.OP_RETURN || !pushes.every(isBytes)) throw new TypeError('Output is invalid');
    // Pieces must agree in count, order and content.
    const matches = data?.length === pushes.length && data.every((item, i) => equalBytes(item, pushes[i]!));
    if (data && !matches) throw new TypeError('Data mismatch');
  }
  return createPayment({ name: 'embed', network }, fields, {
    output: () => data && compile([OPS.OP_RETURN!, ...data]),
    // Without validation, opcodes after the first are left out here.
    data: () => output && decompile(output).slice(1).filter(isBytes),
  });
};
