/*
 * Compares encoding and decoding with a peer library on three messages of different shape: one
 * flat with many small fields, one nested with long byte fields, and one with a list of 50 inputs.
 * For each message both codecs are looked up by the same name, the data is encoded once, and
 * compare runs the two directions separately.
 */
import { createMessageFromName, decode, encode } from '../../transport/lowlevel/protobuf/index.ts';
import { fromPeer, peer, root, toPeer } from '../../transport/testing/peer.ts';
import { createRandom } from '../../transport/testing/random.ts';
import { compare } from './compare.ts';

// Both sides take and give the same message objects, with bytes as hexadecimal text and enums by name.

const random = createRandom(1);
/**
 * Gives two hexadecimal digits a byte, so hex(32) is 64 characters long.
 */
const hex = (length: number) => Buffer.from(random.bytes(length)).toString('hex');

const messages = {
  Features: {
    vendor: 'vexlon.example',
    major_version: 2,
    minor_version: 5,
    patch_version: 3,
    device_id: hex(12),
    pin_protection: true,
    passphrase_protection: true,
    language: 'en-US',
    label: 'My device',
    initialized: true,
    revision: hex(20),
    unlocked: true,
    needs_backup: false,
    flags: 0,
    model: 'S',
    unfinished_backup: false,
    no_backup: false,
    recovery_mode: false,
    capabilities: [1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15, 16, 17],
    backup_type: 'Bip39',
    sd_card_present: false,
    sd_protection: false,
    wipe_code_protection: false,
    session_id: hex(32),
    passphrase_always_on_device: false,
    safety_checks: 'Strict',
    auto_lock_delay_ms: 600_000,
    display_rotation: 0,
    experimental_features: false,
  },
  TxRequest: {
    request_type: 'TXOUTPUT',
    details: { request_index: 3, tx_hash: hex(32) },
    serialized: { signature_index: 2, signature: hex(71), serialized_tx: hex(150) },
  },
  TxAck: {
    tx: {
      version: 2,
      inputs: Array.from({ length: 50 }, (_, i) => ({
        address_n: [0x80000054, 0x80000000, 0x80000000, 0, i],
        prev_hash: hex(32),
        prev_index: i,
        sequence: 0xfffffffd,
        script_type: 'SPENDWITNESS',
        amount: 123_456_789 + i,
      })),
      lock_time: 0,
      inputs_cnt: 50,
      outputs_cnt: 2,
    },
  },
};

for (const [name, data] of Object.entries(messages)) {
  // Types are looked up before the timing starts, so neither side's figure includes the lookup.
  const { Message } = createMessageFromName(root, name);
  const type = peer.lookupType(name);
  // Both decoders read these same bytes, which our encoder wrote, so the peer also has to
  // understand our output.
  const bytes = encode(Message, data);
  // toPeer and fromPeer run within the peer's task: the conversion to and from the shared message
  // form counts towards its time.
  await compare(
    `encode ${name}`,
    () => encode(Message, data),
    () => type.encode(toPeer(type, data)).finish(),
  );
  await compare(
    `decode ${name}`,
    () => decode(Message, bytes),
    () => fromPeer(type, type.decode(bytes)),
  );
}
