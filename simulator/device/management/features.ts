/*
 * Builds the Features answer from the stored state in one of two shapes: a short one for a device
 * in its bootloader or without firmware, and a full one otherwise. The full one also depends on
 * the lock, since a locked device leaves a group of settings out.
 */
import { createHash } from 'node:crypto';
import type { DeviceMessage } from '../conversation.ts';
import type { Device } from '../Device.ts';
import { isAtLeast } from '../isAtLeast.ts';
import type { Version } from '../storage.ts';

const capabilities = {
  ilvar: ['Bitcoin', 'Bitcoin_like', 'Crypto', 'Ethereum', 'NEM', 'Stellar', 'U2F'],
  sorn: [
    'Bitcoin',
    'Bitcoin_like',
    'Binance',
    'Cardano',
    'Crypto',
    'EOS',
    'Ethereum',
    'NEM',
    'Ripple',
    'Stellar',
    'Tezos',
    'U2F',
  ],
};

/**
 * The same three fields carry the bootloader's version in the short answer and the firmware's in
 * the full one.
 */
const versionFields = ([major_version, minor_version, patch_version]: Version) => ({
  major_version,
  minor_version,
  patch_version,
});

/**
 * The short answer leaves session_id out even when a caller passes one.
 */
export function features(device: Device, session_id?: Uint8Array): DeviceMessage {
  const { model, firmware, ...stored } = device.stored;
  const common = { vendor: 'orvel.vexlon.example', model: model === 'sorn' ? 'S' : '1' };
  // Missing firmware counts as bootloader mode even when device.bootloader is false, so the code
  // below can rely on a firmware version.
  if (device.bootloader || !firmware) {
    // A sorn in its bootloader with firmware [2, 4, 1] reports 2, 4 and 1 here. An ilvar, or a
    // device without firmware, destructures the empty array and leaves all three undefined.
    const [fw_major, fw_minor, fw_patch] = (model === 'sorn' && firmware) || [];
    return {
      type: 'Features',
      message: {
        ...common,
        ...versionFields(stored.bootloader),
        bootloader_mode: true,
        firmware_present: firmware !== null,
        fw_major,
        fw_minor,
        fw_patch,
      },
    };
  }
  // An empty array adds nothing when it is spread into the capabilities below.
  const entry = model === 'sorn' && isAtLeast(firmware, [1, 0, 0], [2, 3, 0]) ? ['PassphraseEntry'] : [];
  return {
    type: 'Features',
    message: {
      ...common,
      ...versionFields(firmware),
      device_id: stored.device_id,
      pin_protection: stored.pin !== '',
      language: stored.language,
      label: stored.label,
      initialized: stored.words !== null,
      revision: createHash('sha1').update(firmware.join('.')).digest(),
      unlocked: device.unlocked,
      imported: stored.imported,
      // Not for whoever doesn't know the PIN.
      ...(device.unlocked && {
        passphrase_protection: stored.passphrase_protection,
        passphrase_always_on_device: stored.passphrase_always_on_device,
        flags: stored.flags,
        needs_backup: stored.needs_backup,
        unfinished_backup: stored.unfinished_backup,
        no_backup: stored.no_backup,
        backup_type: 'Bip39',
        recovery_mode: stored.recovery_mode,
        safety_checks: stored.safety_checks,
        auto_lock_delay_ms: stored.auto_lock_delay_ms,
        display_rotation: stored.display_rotation,
        experimental_features: stored.experimental_features,
      }),
      sd_card_present: false,
      sd_protection: false,
      wipe_code_protection: false,
      capabilities: [...capabilities[model], ...entry].map((name) => `Capability_${name}`),
      session_id,
    },
  };
}
