import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { DeviceMessage } from '../conversation.ts';

/**
 * What is signed for the chains whose own serialisation isn't built here: everything that the host has said. No
 * network accepts such a signature, but it changes with every field.
 */
export const standInHash = (...messages: DeviceMessage['message'][]): Uint8Array =>
  sha256(
    utf8ToBytes(
      JSON.stringify(messages, (_, value) => (value instanceof Uint8Array ? bytesToHex(value) : value)),
    ),
  );
