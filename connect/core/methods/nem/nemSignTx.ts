/*
 * Translates a NEM transaction from the network's JSON into the message that the device signs.
 * `createTx` takes the common fields from the outer transaction, then decides whose content
 * counts: that of the inner transaction in a multisig wrapper, otherwise its own. The type of that
 * content selects a function in `CONVERSIONS`, which adds the one part that belongs to the type.
 */
import { ERRORS } from '../../../constants/index.ts';
import type { MessageInput } from '../../../device/index.ts';

export * from './networks.ts';

export const NEM_TRANSFER = 0x0101;
export const NEM_COSIGNING = 0x0102;
export const NEM_IMPORTANCE_TRANSFER = 0x0801;
export const NEM_AGGREGATE_MODIFICATION = 0x1001;
export const NEM_MULTISIG_SIGNATURE = 0x1002;
export const NEM_MULTISIG = 0x1004;
export const NEM_PROVISION_NAMESPACE = 0x2001;
export const NEM_MOSAIC_CREATION = 0x4001;
export const NEM_SUPPLY_CHANGE = 0x4002;

interface MosaicId {
  namespaceId: string;
  name: string;
}

interface MosaicDefinition {
  id: MosaicId;
  description: string;
  levy?: { type?: number; fee?: number; recipient?: string; mosaicId?: MosaicId };
  properties: { name: string; value: string }[];
}

/** A transaction as the network writes it in JSON; its `type` says which fields it has. */
export interface NEMTransaction {
  type: number;
  version: number;
  timeStamp: number;
  fee: number;
  deadline: number;
  signer?: string;
  /** What a multisig account does. */
  otherTrans?: NEMTransaction;
  recipient?: string;
  amount?: number;
  message?: { type?: number; payload?: string; publicKey?: string };
  mosaics?: { mosaicId: MosaicId; quantity: number }[];
  importanceTransfer?: { mode: number; publicKey: string };
  modifications?: { modificationType: number; cosignatoryAccount: string }[];
  minCosignatories?: { relativeChange: number };
  newPart?: string;
  parent?: string;
  rentalFeeSink?: string;
  rentalFee?: number;
  mosaicDefinition?: MosaicDefinition;
  creationFeeSink?: string;
  creationFee?: number;
  mosaicId?: MosaicId;
  supplyType?: number;
  delta?: number;
}

/**
 * The JSON gives these choices as numbers, while the device message takes names.
 */
const MODES = { 1: 'ImportanceTransfer_Activate', 2: 'ImportanceTransfer_Deactivate' };
const MODIFICATIONS = { 1: 'CosignatoryModification_Add', 2: 'CosignatoryModification_Delete' };
const SUPPLY_CHANGES = { 1: 'SupplyChange_Increase', 2: 'SupplyChange_Decrease' };
const LEVIES = { 1: 'MosaicLevy_Absolute', 2: 'MosaicLevy_Percentile' };

/**
 * A missing number counts as 0, which none of the tables holds, so an absent levy or mode gives
 * undefined, as does an unknown number such as 3.
 */
const nameOf = (names: Record<number, string>, number = 0) => names[number];

const convertDefinition = ({ id, description, levy, properties }: MosaicDefinition) => {
  // Properties come as a list of texts in no fixed order. One that is absent stays undefined
  // instead of turning into NaN or false; of two with the same name the first counts.
  const read = <Value>(wanted: string, convert: (text: string) => Value) => {
    const property = properties.find(({ name }) => name === wanted);
    return property && convert(property.value);
  };
  const toInteger = (text: string) => Number.parseInt(text, 10);
  // Only the exact text 'true' gives true; 'True' and '1' give false.
  const toFlag = (text: string) => text === 'true';
  return {
    namespace: id.namespaceId,
    mosaic: id.name,
    description,
    levy: nameOf(LEVIES, levy?.type),
    fee: levy?.fee,
    levy_address: levy?.recipient,
    levy_namespace: levy?.mosaicId?.namespaceId,
    levy_mosaic: levy?.mosaicId?.name,
    divisibility: read('divisibility', toInteger),
    supply: read('initialSupply', toInteger),
    mutable_supply: read('supplyMutable', toFlag),
    transferable: read('transferable', toFlag),
  };
};

/** What the device gets of each type, as complete as the caller's record: the device refuses what lacks a field. */
const CONVERSIONS: Record<number, (tx: NEMTransaction) => object> = {
  [NEM_TRANSFER]: ({ recipient, amount, message, mosaics = [] }) => ({
    transfer: {
      recipient,
      amount,
      payload: message?.payload,
      // Only an encrypted message needs its reader's key.
      public_key: message?.type === 2 ? message.publicKey : undefined,
      mosaics: mosaics.map(({ mosaicId, quantity }) => ({
        namespace: mosaicId.namespaceId,
        mosaic: mosaicId.name,
        quantity,
      })),
    },
  }),
  [NEM_IMPORTANCE_TRANSFER]: ({ importanceTransfer }) => ({
    importance_transfer: {
      mode: nameOf(MODES, importanceTransfer?.mode),
      public_key: importanceTransfer?.publicKey,
    },
  }),
  [NEM_AGGREGATE_MODIFICATION]: ({ modifications = [], minCosignatories }) => ({
    aggregate_modification: {
      modifications: modifications.map(({ modificationType, cosignatoryAccount }) => ({
        type: nameOf(MODIFICATIONS, modificationType),
        public_key: cosignatoryAccount,
      })),
      relative_change: minCosignatories?.relativeChange,
    },
  }),
  // A null parent becomes undefined, so a namespace without a parent is sent without the field.
  [NEM_PROVISION_NAMESPACE]: ({ newPart, parent, rentalFeeSink, rentalFee }) => ({
    provision_namespace: {
      namespace: newPart,
      parent: parent || undefined,
      sink: rentalFeeSink,
      fee: rentalFee,
    },
  }),
  // The `&&` keeps an absent definition undefined; `convertDefinition` would throw on it while
  // destructuring.
  [NEM_MOSAIC_CREATION]: ({ mosaicDefinition, creationFeeSink, creationFee }) => ({
    mosaic_creation: {
      definition: mosaicDefinition && convertDefinition(mosaicDefinition),
      sink: creationFeeSink,
      fee: creationFee,
    },
  }),
  [NEM_SUPPLY_CHANGE]: ({ mosaicId, supplyType, delta }) => ({
    supply_change: {
      namespace: mosaicId?.namespaceId,
      mosaic: mosaicId?.name,
      type: nameOf(SUPPLY_CHANGES, supplyType),
      delta,
    },
  }),
};

/**
 * The top byte of `version` is the network. 0x98 << 24 | 1 is negative in JavaScript, and shifting
 * it back gives -104; the mask turns that into 152, the testnet, so signed and unsigned versions
 * read alike. With a path the signer is left out, because the path determines the key; an inner
 * transaction has no path and names its signer.
 */
const getCommon = (tx: NEMTransaction, address_n?: number[]): MessageInput<'NEMSignTx'>['transaction'] => ({
  address_n,
  network: (tx.version >> 24) & 0xff,
  timestamp: tx.timeStamp,
  fee: tx.fee,
  deadline: tx.deadline,
  signer: address_n ? undefined : tx.signer,
});

/**
 * A 0x1002 around a 0x0101 gives `transaction` from the wrapper, `multisig` from the inner one,
 * `cosigning: true` and the inner one's `transfer`.
 */
export const createTx = (tx: NEMTransaction, address_n: number[]): MessageInput<'NEMSignTx'> => {
  const isCosigning = [NEM_COSIGNING, NEM_MULTISIG_SIGNATURE].includes(tx.type);
  // On any other type `otherTrans` is ignored.
  const inner = isCosigning || tx.type === NEM_MULTISIG ? tx.otherTrans : undefined;
  // A wrapper without an inner transaction falls back to itself. `CONVERSIONS` has no entry for
  // the wrapper types, so it is refused below, as is a wrapper inside a wrapper.
  const payload = inner ?? tx;
  const convert = CONVERSIONS[payload.type];
  if (!convert) throw ERRORS.invalidParameter('Unknown transaction type');
  return {
    transaction: getCommon(tx, address_n),
    ...(inner && { multisig: getCommon(inner), cosigning: isCosigning }),
    ...convert(payload),
  };
};
