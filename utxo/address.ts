import { bech32, bech32m } from '@scure/base';
import { decodeAddress, encodeAddress } from './bs58check.ts';
import { type Bytes, plain } from './bytes.ts';
import { bitcoin, type Network } from './networks.ts';
import { buildScript, matchScript, PATTERNS } from './outputScripts.ts';
import { toASM } from './script/index.ts';
import { Hash160bit, UInt16 } from './types.ts';

const OP_RESERVED = 0x50;

export const fromBase58Check = decodeAddress;

export function toBase58Check(hash: Bytes, version: number, network: Network = bitcoin): string {
  Hash160bit(hash);
  UInt16(version);
  return encodeAddress(hash, version, network);
}

export function fromBech32(address: string): { version: number; prefix: string; data: Bytes } {
  // Version 0, written "q", goes with bech32 and every other version with bech32m. The codec that fits is
  // tried first; the other one only tells a wrong encoding from a broken address.
  const [codec, other] = /1q[^1]*$/i.test(address) ? [bech32, bech32m] : [bech32m, bech32];
  let decoded: ReturnType<typeof codec.decode>;
  try {
    decoded = codec.decode(address);
  } catch (error) {
    if (other.decodeUnsafe(address)) throw new Error(`${address} uses wrong encoding`);
    throw error;
  }
  const version = decoded.words[0];
  if (version === undefined) throw new Error(`${address} uses wrong encoding`);
  return { version, prefix: decoded.prefix, data: codec.fromWords(decoded.words.slice(1)) };
}

export function toBech32(data: Bytes, version: number, prefix: string): string {
  const codec = version === 0 ? bech32 : bech32m;
  return codec.encode(prefix, [version].concat(codec.toWords(data)));
}

/** Version 0 has programs of 20 and 32 bytes, versions 1 to 16 of 2 to 40. */
const isWitnessProgram = (version: number, { length }: Bytes): boolean =>
  version === 0
    ? length === 20 || length === 32
    : version >= 1 && version <= 16 && length >= 2 && length <= 40;

function attempt<T>(read: () => T): T | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}

export function toOutputScript(address: string, network: Network = bitcoin): Bytes {
  // What begins like a segwit address of the network is first read as one. Otherwise base58 goes first: only
  // what is no such address at all may have a foreign prefix.
  const isLikelyWitness = !!network.bech32 && address.toLowerCase().startsWith(`${network.bech32}1`);
  let witness = isLikelyWitness ? attempt(() => fromBech32(address)) : undefined;
  const legacy = witness ? undefined : attempt(() => decodeAddress(address, network));
  if (legacy?.version === network.pubKeyHash) return buildScript(PATTERNS.p2pkh, legacy.hash);
  if (legacy?.version === network.scriptHash) return buildScript(PATTERNS.p2sh, legacy.hash);

  if (!legacy) witness ??= attempt(() => fromBech32(address));
  if (witness) {
    const { version, prefix, data } = witness;
    if (prefix !== network.bech32) throw new Error(`${address} has an invalid prefix`);
    if (isWitnessProgram(version, data)) {
      const script = new Uint8Array(2 + data.length);
      script[0] = version === 0 ? 0 : OP_RESERVED + version;
      script[1] = data.length;
      script.set(data, 2);
      return script;
    }
  }
  throw new Error(`${address} has no matching Script`);
}

/** Version and program of a witness output. */
function readWitnessScript(script: Bytes): { version: number; program: Bytes } | undefined {
  const version = script[0] === 0 ? 0 : script[0]! - OP_RESERVED;
  const program = plain(script).slice(2);
  return script[1] === program.length && isWitnessProgram(version, program)
    ? { version, program }
    : undefined;
}

export function fromOutputScript(script: Bytes, network: Network = bitcoin): string {
  const keyHash = matchScript(PATTERNS.p2pkh, script);
  if (keyHash) return encodeAddress(keyHash, network.pubKeyHash, network);
  const scriptHash = matchScript(PATTERNS.p2sh, script);
  if (scriptHash) return encodeAddress(scriptHash, network.scriptHash, network);
  const witness = network.bech32 ? readWitnessScript(script) : undefined;
  if (witness) return toBech32(witness.program, witness.version, network.bech32!);
  throw new Error(`${toASM(script)} has no matching Address`);
}
