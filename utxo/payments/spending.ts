import { type Bytes, equalBytes } from '../bytes.ts';
import { compile, isCanonicalScriptSignature, OPS, toStack } from '../script/index.ts';
import { assertBytes, type Derived, type Payment } from './payment.ts';

/** What the transaction that spends an output carries for it. */
type Unlocking = Required<Pick<Payment, 'input' | 'witness'>>;

/** The fields that make up an unlocking, beside those that the output itself tells. */
type Parts = Pick<Payment, 'signature' | 'signatures' | 'pubkey' | 'redeem'>;

export interface Spending {
  parts: (keyof Parts)[];
  /** The parts of a given unlocking. */
  read(fields: Partial<Payment>): Parts | undefined;
  /** The unlocking, once all its parts are known. */
  write(parts: Parts): Unlocking | undefined;
}

const NOTHING: Unlocking = { input: new Uint8Array(), witness: [] };

const ofInput = (input: Bytes): Unlocking => ({ input, witness: [] });
const ofWitness = (witness: Bytes[]): Unlocking => ({ input: NOTHING.input, witness });

/** A script of pushes as a stack; a broken one has no chunks, and must not pass for an empty one. */
function readPushes(input: Bytes): Bytes[] {
  const stack = toStack(input);
  if (!equalBytes(compile(stack), input)) throw new TypeError('Expected pushes in their shortest form');
  return stack;
}

export const SPENDING = {
  p2pk: {
    parts: ['signature'],
    read: ({ input }) => input && { signature: readPushes(input)[0] },
    write: ({ signature }) => signature && ofInput(compile([signature])),
  },
  p2pkh: {
    parts: ['signature', 'pubkey'],
    read({ input }) {
      const [signature, pubkey] = input ? readPushes(input) : [];
      return input && { signature, pubkey };
    },
    write: ({ signature, pubkey }) => signature && pubkey && ofInput(compile([signature, pubkey])),
  },
  p2wpkh: {
    parts: ['signature', 'pubkey'],
    read: ({ witness }) => witness && { signature: witness[0], pubkey: witness[1] },
    write: ({ signature, pubkey }) => signature && pubkey && ofWitness([signature, pubkey]),
  },
  p2ms: {
    parts: ['signatures'],
    read: ({ input }) => input && { signatures: readPushes(input).slice(1) },
    // The opcode takes one item more from the stack than it needs.
    write: ({ signatures }) => signatures && ofInput(compile([OPS.OP_0!, ...signatures])),
  },
  p2sh: {
    parts: ['redeem'],
    read({ input, witness = [] }) {
      const stack = input ? readPushes(input) : [];
      return input && { redeem: { output: stack.at(-1), input: compile(stack.slice(0, -1)), witness } };
    },
    write: ({ redeem: { output, input, witness = [] } = {} }) =>
      output && input && { input: compile([...readPushes(input), output]), witness },
  },
  p2wsh: {
    parts: ['redeem'],
    read: ({ witness }) =>
      witness && { redeem: { output: witness.at(-1), input: compile(witness.slice(0, -1)), witness: [] } },
    write: ({ redeem: { output, input } = {} }) =>
      output && input && ofWitness([...readPushes(input), output]),
  },
} satisfies Record<string, Spending>;

/** The derived fields of the side that spends. */
export function deriveSpending({ parts, read, write }: Spending, fields: Partial<Payment>): Derived {
  const { input, witness = [], signature, signatures = [] } = fields;
  for (const bytes of [input, signature, ...witness, ...signatures]) assertBytes(bytes);
  return {
    ...Object.fromEntries(parts.map((part) => [part, () => read(fields)?.[part]])),
    input: (payment) => write(payment)?.input,
    witness: (payment) => write(payment)?.witness,
  };
}

/** Checks a given input and witness: they hold what the form asks for, and agree with the other fields. */
export function assertSpending({ read, write }: Spending, fields: Partial<Payment>, payment: Payment): void {
  const signatures = [payment.signature, ...(payment.signatures ?? [])].filter((signature) => !!signature);
  if (!signatures.every(isCanonicalScriptSignature)) throw new TypeError('Invalid signature');

  const parts = read(fields);
  const readBack = parts && write(parts);
  const complete = write(payment) ?? readBack ?? NOTHING;
  const fits = ({ input, witness }: Unlocking) =>
    equalBytes(fields.input ?? input, input) && equalLists(fields.witness ?? witness, witness);
  if ((parts && !readBack) || !fits(readBack ?? complete) || !fits(complete)) {
    throw new TypeError(`${payment.name} input is invalid`);
  }
}

const equalLists = (a: Bytes[], b: Bytes[]): boolean =>
  a.length === b.length && a.every((item, i) => equalBytes(item, b[i]!));
