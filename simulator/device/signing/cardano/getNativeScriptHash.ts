import { concatBytes } from '@noble/hashes/utils.js';
import { encode } from 'cborg';
import type { Conversation, DeviceMessage, Method } from '../../conversation.ts';
import { type Ed25519Key, openEd25519 } from '../ed25519.ts';
import { hash224 } from './address.ts';

type Fields = DeviceMessage['message'];

const toCbor = (device: Conversation, keys: (path: number[]) => Ed25519Key, script: Fields): unknown[] => {
  const scripts = () => (script.scripts ?? []).map((inner: Fields) => toCbor(device, keys, inner));
  const keyHash = () => {
    const path: number[] = script.key_path ?? [];
    if (path.length > 0 === (script.key_hash != null))
      device.fail('Failure_DataError', 'Invalid native script');
    return script.key_hash ?? hash224(keys(path).publicKey);
  };
  const forms: Record<string, () => unknown[]> = {
    PUB_KEY: () => [0, keyHash()],
    ALL: () => [1, scripts()],
    ANY: () => [2, scripts()],
    N_OF_K: () => [3, script.required_signatures_count, scripts()],
    INVALID_BEFORE: () => [4, BigInt(script.invalid_before)],
    INVALID_HEREAFTER: () => [5, BigInt(script.invalid_hereafter)],
  };
  const form = forms[script.type]!();
  return form.includes(undefined) ? device.fail('Failure_DataError', 'Invalid native script') : form;
};

export const cardanoGetNativeScriptHash: Method = async (device, request) => {
  const script = toCbor(device, await openEd25519(device), request.script);
  const script_hash = hash224(concatBytes(Uint8Array.of(0), encode(script)));
  if (request.display_format !== 'HIDE') {
    await device.confirm('ButtonRequest_Address', 'Script hash', Buffer.from(script_hash).toString('hex'));
  }
  return { type: 'CardanoNativeScriptHash', message: { script_hash } };
};
