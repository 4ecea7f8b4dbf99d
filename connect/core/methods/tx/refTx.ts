/*
 * Collects the ids of transactions that the device will want to see, and brings those transactions
 * into its form. They come either from a backend, as hex that is parsed and converted, or from the
 * host, as objects that are checked and trimmed. Previous transactions keep their outputs as raw
 * scripts, while replaced ones are described like a new transaction, with paths for what belongs
 * to the account. Which of the two a host's transaction is depends on whether an input or output
 * names it in `orig_hash`.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import type { AccountAddresses, TallymoorTransaction } from '@orvel/backends';
import { bufferutils, script as scripts, Transaction, type TransactionInput } from '@orvel/utxo';
import { ERRORS } from '../../../constants/index.ts';
import type { AnyCoinInfo } from '../../../data/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { type ParamSchemaEntry, validateParams } from '../../../utils/validateParams.ts';
import type {
  OriginalTransaction,
  PreviousTransaction,
  RefTransaction,
  TxInputType,
  TxOutputType,
} from './types.ts';

/** A transaction as a backend gives it, with the backend's type. */
export interface FetchedTransaction {
  type: string;
  /**
   * Left unknown because its shape depends on `type`; it is read only after the type has been
   * checked.
   */
  tx: unknown;
}

/**
 * Absent and empty ids are dropped. The comparison is exact, so the same id in capitals and in
 * lower case counts as two.
 */
const unique = (hashes: (string | undefined)[]): string[] => [
  ...new Set(hashes.filter((hash): hash is string => Boolean(hash))),
];

/** The transactions whose outputs are spent. */
export const getReferencedTransactions = (inputs: TxInputType[]): string[] =>
  unique(inputs.map(({ prev_hash }) => prev_hash));

/** The transactions that are replaced. */
export const getOrigTransactions = (inputs: TxInputType[], outputs: TxOutputType[]): string[] =>
  unique([...inputs, ...outputs].map(({ orig_hash }) => orig_hash));

const parse = (fetched: FetchedTransaction[], coinInfo: AnyCoinInfo) => {
  // Other kinds of coins yield an empty list, and entries of other backend types are dropped, so
  // the result can be shorter than what was fetched.
  if (coinInfo.type !== 'bitcoin') return [];
  return fetched
    .filter(({ type }) => type === 'tallymoor')
    .map(({ tx }) => {
      const source = tx as TallymoorTransaction;
      return { source, parsed: Transaction.fromHex(source.hex ?? '', { network: coinInfo.network }) };
    });
};

/** A field without value would count as given. */
const omitAbsent = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;

const readHead = (tx: Transaction) => {
  const specific = tx.getSpecificData();
  const extraData = tx.getExtraData();
  // The type must be other than 0 and the version at least 3; otherwise the version is passed on
  // without a type.
  const isSpecial = specific?.type === 'dash' && tx.type && tx.version >= 3;
  return omitAbsent({
    // Dash keeps the type of a special transaction in the upper half of its version. The device reads no sign.
    version: (isSpecial ? tx.version | (tx.type! << 16) : tx.version) >>> 0,
    hash: tx.getId(),
    lock_time: tx.locktime,
    timestamp: tx.timestamp,
    expiry: tx.expiry,
    extra_data: extraData?.length ? bytesToHex(extraData) : undefined,
    version_group_id:
      specific?.type === 'zcash' && tx.version >= 3 ? specific.versionGroupId || undefined : undefined,
  });
};

/**
 * The hash is stored in the reverse of the byte order used for written ids, so it is turned round
 * to match `prev_hash` elsewhere.
 */
const readInput = ({ hash, index, script, sequence }: TransactionInput) => ({
  prev_hash: bytesToHex(bufferutils.reverseBuffer(hash)),
  prev_index: index,
  script_sig: bytesToHex(script),
  sequence,
});

export const transformReferencedTransactions = (
  fetched: FetchedTransaction[],
  coinInfo: AnyCoinInfo,
): PreviousTransaction[] =>
  parse(fetched, coinInfo).map(({ parsed }) => ({
    ...readHead(parsed),
    inputs: parsed.ins.map((input) => omitAbsent({ ...readInput(input), decred_tree: input.decredTree })),
    bin_outputs: parsed.outs.map(({ value, script, decredVersion }) =>
      omitAbsent({
        amount: String(value),
        script_pubkey: bytesToHex(script),
        decred_script_version: decredVersion,
      }),
    ),
  }));

/** As the device reads it: one byte for the number of items, then each with its length in one byte. */
const writeWitness = (witness: TransactionInput['witness']): string => {
  // Both the number of items and the length of each one must fit in a byte. Without this check,
  // `Uint8Array.of` would silently wrap 256 to 0 and the device would read the bytes that follow
  // wrongly.
  if ([witness, ...witness].some(({ length }) => length > 0xff)) {
    throw ERRORS.TypedError('Runtime', 'The replaced transaction has a witness that the device cannot read');
  }
  // Items of 2 and 1 bytes, 0102 and 03, become 02 0102 01 03, and the count 02 goes in front.
  const items = witness.flatMap((item) => [item.length, ...item]);
  return bytesToHex(Uint8Array.of(witness.length, ...items));
};

/** The data of an OP_RETURN output, byte for byte: decompiling would turn a small number into an opcode. */
const readEmbedded = (output: Uint8Array): Uint8Array => {
  if (output[0] !== scripts.OPS.OP_RETURN) throw new TypeError('Output is invalid');
  // `size` is how many bytes the push opcode and its length take, `number` how many bytes of data
  // follow. For 6a0105 both are 1, so the slice runs from 2 to 3 and gives 05. A script that ends
  // after the opcode has no data, and only the first push is read.
  const push = output.length > 1 ? bufferutils.readPushDataInt(output, 1) : undefined;
  return push ? output.subarray(1 + push.size, 1 + push.size + push.number) : new Uint8Array();
};

/** The replaced transactions, with the paths of what belongs to the account. */
export const transformOrigTransactions = (
  fetched: FetchedTransaction[],
  coinInfo: AnyCoinInfo,
  addresses?: AccountAddresses,
): OriginalTransaction[] => {
  // Without the account's addresses nothing can be matched to a path, so no replaced transactions
  // are described.
  if (!addresses) return [];
  const { used = [], unused = [], change = [] } = addresses;
  const readPaths = (list: { address: string; path: string }[]) =>
    new Map(list.map(({ address, path }) => [address, path]));
  const own = readPaths([...used, ...change, ...unused]);
  // Kept apart from `own` because inputs may be spent from any address of the account, but only
  // outputs to change addresses are given as paths.
  const ownChange = readPaths(change);
  // An entry that lists several addresses becomes one long string, which matches none of the
  // account's single addresses.
  const join = (entry?: { addresses?: string[] }) => entry?.addresses?.join('') ?? '';

  // The backend's `vin` and `vout` are matched to the parsed inputs and outputs by position, so
  // both must be in the order of the transaction.
  return parse(fetched, coinInfo).map(({ source, parsed }) => ({
    ...readHead(parsed),
    inputs: parsed.ins.map((input, i): TxInputType => {
      const path = own.get(join(source.vin?.[i]));
      // An input that is not the account's gets an empty path, and its script type is derived from
      // that.
      const address_n = path ? pathUtils.getHDPath(path) : [];
      return omitAbsent({
        ...readInput(input),
        address_n,
        script_type: pathUtils.getScriptType(address_n),
        amount: source.vin?.[i]?.value,
        witness: parsed.hasWitnesses() ? writeWitness(input.witness) : undefined,
      });
    }),
    outputs: parsed.outs.map(({ value, script }, i): TxOutputType => {
      const entry = source.vout?.[i];
      // Whatever has no address is taken to be an OP_RETURN output; `readEmbedded` throws for
      // other scripts, which stops the whole conversion.
      if (!entry?.isAddress) {
        return {
          script_type: 'PAYTOOPRETURN',
          amount: '0',
          op_return_data: bytesToHex(readEmbedded(script)),
        };
      }
      const address = join(entry);
      const path = ownChange.get(address);
      // Payments to the account's receiving addresses end up here too and are described by
      // address, like those to others.
      if (!path) return { address, amount: String(value), script_type: 'PAYTOADDRESS' };
      const address_n = pathUtils.getHDPath(path);
      return { address_n, amount: String(value), script_type: pathUtils.getOutputScriptType(address_n) };
    }),
  }));
};

const REF_TX: ParamSchemaEntry[] = [
  { name: 'hash', type: 'string', obligatory: true },
  { name: 'inputs', type: 'array', obligatory: true },
  { name: 'version', type: 'number', obligatory: true },
  { name: 'lock_time', type: 'number', obligatory: true },
  { name: 'extra_data', type: 'string' },
  { name: 'timestamp', type: 'number' },
  { name: 'version_group_id', type: 'number' },
  { name: 'branch_id', type: 'number' },
];

const REF_INPUT: ParamSchemaEntry[] = [
  { name: 'prev_hash', type: 'string', obligatory: true },
  { name: 'prev_index', type: 'number', obligatory: true },
  { name: 'script_sig', type: 'string', obligatory: true },
  { name: 'sequence', type: 'number', obligatory: true },
  { name: 'decred_tree', type: 'number' },
];

/**
 * Copies only the named fields that the object itself has, so an absent one does not turn up as
 * undefined.
 */
const pick = <Fields extends object, Name extends keyof Fields>(
  fields: Fields,
  ...names: Name[]
): Pick<Fields, Name> =>
  Object.fromEntries(
    names.filter((name) => Object.hasOwn(fields, name)).map((name) => [name, fields[name]]),
  ) as Pick<Fields, Name>;

/** Checks the transactions that a host gives itself; nothing when it leaves them to the backend. */
export const validateReferencedTransactions = (
  refTxs: RefTransaction[] | undefined,
  inputs: TxInputType[],
  outputs: TxOutputType[],
): RefTransaction[] | undefined => {
  if (!Array.isArray(refTxs) || refTxs.length === 0) return undefined;
  // These ids decide which set of rules applies to each transaction below. One that is both spent
  // and replaced is treated as replaced.
  const replaced = getOrigTransactions(inputs, outputs);

  const valid = refTxs.map((tx): RefTransaction => {
    validateParams(tx, REF_TX);
    if (replaced.includes(tx.hash)) {
      validateParams(tx, [{ name: 'outputs', type: 'array', obligatory: true }]);
      // A replaced transaction is handed on as the same object, with all its fields, whereas a
      // previous one is copied field by field below.
      return tx;
    }
    validateParams(tx, [{ name: 'bin_outputs', type: 'array', obligatory: true }]);
    const previous = tx as PreviousTransaction;
    // The inputs are checked before the copy, because `pick` would quietly leave out a missing
    // field.
    for (const input of previous.inputs) validateParams(input, REF_INPUT);
    return {
      ...pick(previous, 'hash', 'version', 'extra_data', 'lock_time', 'timestamp', 'version_group_id'),
      ...pick(previous, 'branch_id', 'expiry'),
      inputs: previous.inputs.map((input) =>
        pick(input, 'prev_hash', 'prev_index', 'script_sig', 'sequence', 'decred_tree'),
      ),
      bin_outputs: previous.bin_outputs.map((output) =>
        pick(output, 'amount', 'script_pubkey', 'decred_script_version'),
      ),
    };
  });

  // Each id that is spent or replaced must have its transaction, spelled in the same case.
  // Transactions that nothing refers to are not refused and stay in the result.
  for (const hash of [...getReferencedTransactions(inputs), ...replaced]) {
    if (!valid.some((tx) => tx.hash === hash)) {
      throw ERRORS.invalidParameter(`refTx: ${hash} not provided`);
    }
  }
  return valid;
};
