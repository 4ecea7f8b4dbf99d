import { RLP } from '@ethereumjs/rlp';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { toChecksumAddress } from '../validation/ethereumAddress.ts';
import { toPlainHex } from './outputData.ts';

export interface SignedEthereumTx {
  from: string;
  /** Absent when it makes a contract. */
  to?: string;
  nonce: number;
  /** In wei. */
  value: string;
  gasPrice: string;
  gasLimit: number;
  data: string;
}

const toBigInt = (bytes: Uint8Array) => BigInt(`0x${bytesToHex(bytes) || '0'}`);
const toWord = (bytes: Uint8Array) => hexToBytes(bytesToHex(bytes).padStart(64, '0'));
const toAddress = (bytes: Uint8Array) => toChecksumAddress(`0x${bytesToHex(bytes)}`);

/** A legacy transaction is an RLP list, which begins with this byte or more. Below, it is a transaction's type. */
const FIRST_LIST = 0xc0;

/** Reads a signed transaction of any type, and finds out who has signed it. */
export const readEthereumTx = (hex: string): SignedEthereumTx => {
  const bytes = hexToBytes(toPlainHex(hex));
  const type = bytes.slice(0, bytes[0]! < FIRST_LIST ? 1 : 0);
  const fields = RLP.decode(bytes.slice(type.length)) as Uint8Array[];
  const body = fields.slice(0, -3);
  const [v, r, s] = fields.slice(-3) as [Uint8Array, Uint8Array, Uint8Array];

  // A legacy transaction has its chain id in "v" (EIP-155), and is signed with the id in the place of the signature.
  const mark = Number(toBigInt(v));
  const hasChain = !type.length && mark >= 35;
  const signed = hasChain ? [...body, Math.floor((mark - 35) / 2), 0, 0] : body;
  const hash = keccak_256(concatBytes(type, RLP.encode(signed)));
  const parity = type.length ? mark : (mark + 1) % 2;
  const signature = concatBytes(Uint8Array.of(parity), toWord(r), toWord(s));
  const publicKey = secp256k1.recoverPublicKey(signature, hash, { prehash: false });
  const point = secp256k1.Point.fromBytes(publicKey).toBytes(false);

  // The newer ones begin with the chain and end with a list of what they touch.
  const payment = type.length ? body.slice(1, -1) : body;
  const [gasPrice, gasLimit, to, value, data] = payment.slice(-5) as Uint8Array[];
  return {
    from: toAddress(keccak_256(point.slice(1)).slice(-20)),
    to: to!.length ? toAddress(to!) : undefined,
    nonce: Number(toBigInt(payment[0]!)),
    value: String(toBigInt(value!)),
    gasPrice: String(toBigInt(gasPrice!)),
    gasLimit: Number(toBigInt(gasLimit!)),
    data: `0x${bytesToHex(data!)}`,
  };
};
