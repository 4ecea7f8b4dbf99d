/*
 * Translates a Stellar transaction from the caller's camelCase records into the device's messages
 * and sends them in the order the device expects. The table OPERATIONS holds, for each operation
 * type, the message name, the validation rules and the conversion, and convertOperation applies
 * them. stellarSignTx sends the head first and then one message per operation, and the answer to
 * the last one carries the signature. Everything is converted before anything is sent.
 */
import { ERRORS, PROTO } from '../../../constants/index.ts';
import type { DeviceCommands, MessageInput, MessageName, Messages } from '../../../device/index.ts';
import { type ParamSchemaEntry, validateParams } from '../../../utils/validateParams.ts';
import { needed } from '../helpers/needed.ts';

export interface StellarAsset {
  /** 0 the chain's own, 1 and 2 with a code of up to 4 and 12 letters. */
  type: 0 | 1 | 2;
  code?: string;
  issuer?: string;
}

/**
 * Shared by the three offer operations. The price is a fraction, so n 5 and d 2 mean 2.5 without
 * any rounding.
 */
interface Offer {
  buying: StellarAsset;
  selling: StellarAsset;
  amount: string;
  price: { n: number; d: number };
}

/**
 * The keys are the names that callers give as type. StellarOperation is derived from them, and
 * OPERATIONS needs an entry under the same name for each.
 */
interface OperationFields {
  createAccount: { destination: string; startingBalance: string };
  payment: { destination: string; asset: StellarAsset; amount: string };
  pathPaymentStrictReceive: {
    sendAsset: StellarAsset;
    sendMax: string;
    destination: string;
    destAsset: StellarAsset;
    destAmount: string;
    path?: StellarAsset[];
  };
  pathPaymentStrictSend: {
    sendAsset: StellarAsset;
    sendAmount: string;
    destination: string;
    destAsset: StellarAsset;
    destMin: string;
    path?: StellarAsset[];
  };
  createPassiveSellOffer: Offer;
  /**
   * Without an offerId the conversion sends 0, which in Stellar asks for a new offer instead of
   * changing an existing one.
   */
  manageSellOffer: Offer & { offerId?: string | number };
  manageBuyOffer: Offer & { offerId?: string | number };
  /**
   * Options that are left out reach the message as undefined. The signer is flattened into
   * signer_type, signer_key and signer_weight.
   */
  setOptions: {
    clearFlags?: number;
    setFlags?: number;
    masterWeight?: number;
    lowThreshold?: number;
    medThreshold?: number;
    highThreshold?: number;
    homeDomain?: string;
    inflationDest?: string;
    signer?: { type: 0 | 1 | 2; key: string; weight?: number };
  };
  /**
   * The limit may be missing, but when it is given it has to be a valid amount.
   */
  changeTrust: { line: StellarAsset; limit?: string };
  allowTrust: { trustor: string; assetType: 0 | 1 | 2; assetCode?: string; authorize?: boolean | number };
  accountMerge: { destination: string };
  /** The value is in hexadecimal. */
  manageData: { name: string; value?: string };
  bumpSequence: { bumpTo: string | number };
}

/**
 * Indexing the mapped type by its own keys turns it into a union, in which type decides which
 * other fields are allowed.
 */
export type StellarOperation = {
  [Type in keyof OperationFields]: { type: Type; source?: string } & OperationFields[Type];
}[keyof OperationFields];

export interface StellarTransaction {
  source: string;
  fee: number;
  /**
   * Stellar's sequence numbers have 64 bits. A string keeps those above 2 ** 53 exact, which a
   * number can't.
   */
  sequence: string | number;
  timebounds: { minTime: number; maxTime: number };
  /**
   * Without a memo the head says NONE and its text, id and hash stay undefined.
   */
  memo?: { type: 0 | 1 | 2 | 3 | 4; text?: string; id?: string | number; hash?: string };
  operations: StellarOperation[];
}

const OFFER_RULES = [...needed('amount', 'amount'), ...needed('object', 'price')];

/** The device's message for an operation, what is checked of the caller's record, and how it is converted. */
const define = <Name extends MessageName, Operation>(
  message: Name,
  rules: ParamSchemaEntry[],
  convert: (operation: Operation) => MessageInput<Name>,
) => ({ message, rules, convert });

/**
 * Assets and amount pass unchanged and only the price is split: { n: 5, d: 2 } becomes price_n 5
 * and price_d 2.
 */
const convertOffer = ({ buying, selling, amount, price }: Offer) => ({
  buying_asset: buying,
  selling_asset: selling,
  amount,
  price_n: price.n,
  price_d: price.d,
});

type Fields = OperationFields;

/**
 * The rules cover only part of each record, and the rest goes to the message as the caller gave
 * it. Optional fields that are absent become undefined rather than being dropped by the
 * conversion.
 */
const OPERATIONS = {
  createAccount: define(
    'StellarCreateAccountOp',
    [...needed('string', 'destination'), ...needed('amount', 'startingBalance')],
    ({ destination, startingBalance }: Fields['createAccount']) => ({
      new_account: destination,
      starting_balance: startingBalance,
    }),
  ),
  payment: define(
    'StellarPaymentOp',
    [...needed('string', 'destination'), ...needed('amount', 'amount')],
    ({ destination, asset, amount }: Fields['payment']) => ({
      destination_account: destination,
      asset,
      amount,
    }),
  ),
  pathPaymentStrictReceive: define(
    'StellarPathPaymentStrictReceiveOp',
    needed('amount', 'destAmount'),
    (operation: Fields['pathPaymentStrictReceive']) => ({
      send_asset: operation.sendAsset,
      send_max: operation.sendMax,
      destination_account: operation.destination,
      destination_asset: operation.destAsset,
      destination_amount: operation.destAmount,
      paths: operation.path,
    }),
  ),
  pathPaymentStrictSend: define(
    'StellarPathPaymentStrictSendOp',
    needed('amount', 'destMin'),
    (operation: Fields['pathPaymentStrictSend']) => ({
      send_asset: operation.sendAsset,
      send_amount: operation.sendAmount,
      destination_account: operation.destination,
      destination_asset: operation.destAsset,
      destination_min: operation.destMin,
      paths: operation.path,
    }),
  ),
  createPassiveSellOffer: define('StellarCreatePassiveSellOfferOp', OFFER_RULES, convertOffer),
  manageSellOffer: define(
    'StellarManageSellOfferOp',
    OFFER_RULES,
    ({ offerId, ...offer }: Fields['manageSellOffer']) => ({
      ...convertOffer(offer),
      offer_id: offerId ?? 0,
    }),
  ),
  manageBuyOffer: define(
    'StellarManageBuyOfferOp',
    OFFER_RULES,
    ({ offerId, ...offer }: Fields['manageBuyOffer']) => ({ ...convertOffer(offer), offer_id: offerId ?? 0 }),
  ),
  setOptions: define('StellarSetOptionsOp', [], ({ signer, ...options }: Fields['setOptions']) => ({
    clear_flags: options.clearFlags,
    set_flags: options.setFlags,
    master_weight: options.masterWeight,
    low_threshold: options.lowThreshold,
    medium_threshold: options.medThreshold,
    high_threshold: options.highThreshold,
    home_domain: options.homeDomain,
    inflation_destination_account: options.inflationDest,
    signer_type: signer?.type,
    signer_key: signer?.key,
    signer_weight: signer?.weight,
  })),
  changeTrust: define(
    'StellarChangeTrustOp',
    [{ name: 'limit', type: 'amount' }],
    ({ line, limit }: Fields['changeTrust']) => ({ asset: line, limit }),
  ),
  allowTrust: define('StellarAllowTrustOp', [], (operation: Fields['allowTrust']) => ({
    trusted_account: operation.trustor,
    asset_type: operation.assetType,
    asset_code: operation.assetCode,
    is_authorized: Boolean(operation.authorize),
  })),
  accountMerge: define('StellarAccountMergeOp', [], ({ destination }: Fields['accountMerge']) => ({
    destination_account: destination,
  })),
  manageData: define('StellarManageDataOp', [], ({ name, value }: Fields['manageData']) => ({
    key: name,
    value,
  })),
  bumpSequence: define('StellarBumpSequenceOp', [], ({ bumpTo }: Fields['bumpSequence']) => ({
    bump_to: bumpTo,
  })),
};

type OperationMessage = (typeof OPERATIONS)[keyof Fields]['message'];

/**
 * Turns { type: 'bumpSequence', bumpTo: '5' } into the message StellarBumpSequenceOp with bump_to
 * '5'. The source_account stays undefined unless the operation names a source of its own.
 */
const convertOperation = (operation: StellarOperation) => {
  const { type, source } = operation;
  // Left out, it would be missed only after the user has confirmed the others.
  if (!Object.hasOwn(OPERATIONS, type)) {
    // Object.hasOwn also turns away inherited names such as "toString", which a plain lookup in
    // the table would find.
    throw ERRORS.invalidParameter(`Unknown operation type "${type}"`);
  }
  const { message, rules, convert } = OPERATIONS[type];
  validateParams(operation, rules);
  // The table lookup gives a union of functions, whose parameter TypeScript narrows to what suits
  // all of them at once. The cast gets past that, and type has already picked the matching
  // function.
  const fields = { source_account: source, ...convert(operation as never) };
  return { message, fields: fields as MessageInput<OperationMessage> };
};

/**
 * num_operations announces how many operation messages will follow, so it has to agree with what
 * stellarSignTx sends afterwards.
 */
const convertHead = ({ source, fee, sequence, timebounds, memo, operations }: StellarTransaction) => {
  // Checked by hand because the device's start and end times are both read from this object.
  if (!timebounds) {
    throw ERRORS.TypedError('Runtime', 'transformSignMessage: Unspecified timebounds are not supported');
  }
  return {
    source_account: source,
    fee,
    sequence_number: sequence,
    timebounds_start: timebounds.minTime,
    timebounds_end: timebounds.maxTime,
    memo_type: memo?.type ?? PROTO.Enum_StellarMemoType.NONE,
    memo_text: memo?.text,
    memo_id: memo?.id,
    memo_hash: memo?.hash,
    num_operations: operations.length,
  };
};

export const stellarSignTx = async (
  commands: DeviceCommands,
  address_n: number[],
  network_passphrase: string,
  transaction: StellarTransaction,
): Promise<Messages['StellarSignedTx']> => {
  // Has to come first, as convertHead reads the length of the list and the conversion maps over
  // it.
  validateParams(transaction, [{ name: 'operations', type: 'array', obligatory: true }]);
  const head = { ...convertHead(transaction), address_n, network_passphrase };
  // Converting the whole list before the first call means that a bad third operation fails here,
  // not in the middle of a signing on the device.
  const operations = transaction.operations.map(convertOperation);
  await commands.typedCall('StellarSignTx', 'StellarTxOpRequest', head);
  // With three operations, the head and the first two are each answered by a request for the next
  // one, and only the third by StellarSignedTx. That is why the last is sent apart from the loop.
  for (const { message, fields } of operations.slice(0, -1)) {
    await commands.typedCall(message, 'StellarTxOpRequest', fields);
  }
  const last = operations.at(-1)!;
  return (await commands.typedCall(last.message, 'StellarSignedTx', last.fields)).message;
};
