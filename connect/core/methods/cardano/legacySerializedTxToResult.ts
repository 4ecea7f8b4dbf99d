import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { decode, Tagged } from 'cborg';
import { CARDANO, PROTO } from '../../../constants/index.ts';
import type { CardanoSignedTxData, CardanoWitness } from './signTx.ts';

const { BYRON_WITNESS, SHELLEY_WITNESS } = CARDANO.CardanoTxWitnessType;

type Bytes = Uint8Array;
type Transaction = [
  body: Map<number, unknown>,
  witnesses: Map<number, Bytes[][]>,
  auxiliaryData: Map<number, Map<number, Bytes>>[] | null,
];

/** Where the parts of interest are, by the numbers that the chain gives them. */
const AUXILIARY_DATA_HASH = 7;
const SHELLEY_WITNESSES = 0;
const BYRON_WITNESSES = 2;
const REGISTRATION_SIGNATURE = 61285;
/** A fraction: the margin of a pool. */
const FRACTION = 30;

const readSupplement = ([body, , auxiliaryData]: Transaction) => {
  const hash = body.get(AUXILIARY_DATA_HASH) as Bytes | undefined;
  const signature = auxiliaryData?.[0]?.get?.(REGISTRATION_SIGNATURE)?.get(1);
  if (!hash || !signature) return undefined;
  return {
    type: PROTO.Enum_CardanoTxAuxiliaryDataSupplementType.CATALYST_REGISTRATION_SIGNATURE,
    auxiliaryDataHash: bytesToHex(hash),
    catalystSignature: bytesToHex(signature),
  };
};

/** Takes out of a signed transaction what newer firmware hands over by itself. */
export const legacySerializedTxToResult = (hash: string, serializedTx: string): CardanoSignedTxData => {
  const tags = Tagged.preserve(FRACTION);
  const tx: Transaction = decode(hexToBytes(serializedTx), { useMaps: true, tags });
  const [, witnesses] = tx;
  const read = (key: number, type: number): CardanoWitness[] =>
    (witnesses.get(key) ?? []).map(([pubKey, signature, chainCode]) => ({
      type,
      pubKey: bytesToHex(pubKey!),
      signature: bytesToHex(signature!),
      chainCode: chainCode ? bytesToHex(chainCode) : null,
    }));
  const auxiliaryDataSupplement = readSupplement(tx);
  return {
    hash,
    witnesses: [...read(SHELLEY_WITNESSES, SHELLEY_WITNESS), ...read(BYRON_WITNESSES, BYRON_WITNESS)],
    ...(auxiliaryDataSupplement && { auxiliaryDataSupplement }),
  };
};
