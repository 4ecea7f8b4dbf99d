/** Bytes that one input of an account type needs to be spent. */
export const INPUT_SCRIPT_LENGTH: Record<string, number> = { p2pkh: 108, p2sh: 107, p2tr: 65, p2wpkh: 107 };

/** Bytes of the script that locks one output of a type. */
export const OUTPUT_SCRIPT_LENGTH: Record<string, number> = {
  p2pkh: 25,
  p2sh: 23,
  p2tr: 34,
  p2wpkh: 22,
  p2wsh: 34,
};

/** Weight that a segwit input adds before its witness; the nested form has a script of its own. */
const SEGWIT_OVERHEAD: Record<string, number> = { p2sh: 96, p2tr: 4, p2wpkh: 4 };

const INPUT_BASE = 4 * 40;
const OUTPUT_BASE = 4 * 9;
const TRANSACTION_BASE = 4 * 8;

export interface SizedInput {
  type: string;
  script: { length: number };
  /** Computed once, where the record is built. */
  weight?: number;
}

export interface SizedOutput {
  script: { length: number };
  weight?: number;
}

export const getVarIntSize = (count: number): number => (count < 253 ? 1 : count < 65536 ? 3 : 5);

export function inputWeight({ type, script, weight }: SizedInput): number {
  if (weight) return weight;
  const overhead = SEGWIT_OVERHEAD[type];
  return INPUT_BASE + (overhead ? overhead + 1 + script.length : 4 * script.length);
}

export const outputWeight = ({ script, weight }: SizedOutput): number =>
  weight || OUTPUT_BASE + 4 * script.length;

const toBytes = (weight: number): number => Math.ceil(weight / 4);

export const inputBytes = (input: SizedInput): number => toBytes(inputWeight(input));

export const outputBytes = (output: SizedOutput): number => toBytes(outputWeight(output));

export function transactionWeight(inputs: SizedInput[], outputs: SizedOutput[]): number {
  let weight = TRANSACTION_BASE + 4 * getVarIntSize(inputs.length) + 4 * getVarIntSize(outputs.length);
  let segwitInputs = 0;
  for (const input of inputs) {
    weight += inputWeight(input);
    if (input.type in SEGWIT_OVERHEAD) segwitInputs += 1;
  }
  for (const output of outputs) weight += outputWeight(output);
  // Marker and flag, and an empty witness for each input that has none
  return segwitInputs > 0 ? weight + 2 + inputs.length - segwitInputs : weight;
}

export const transactionBytes = (inputs: SizedInput[], outputs: SizedOutput[], extraBytes = 0): number =>
  toBytes(transactionWeight(inputs, outputs)) + extraBytes;
