/*
 * Shows the two prompts that send the user to the device for a passphrase: one while it asks for
 * the source, one while it waits for the text. Both ask `useAuthConfirmation` for a reason and
 * pick their texts by it. Without a reason the header is the confirm pill; with one, the pill is
 * left out.
 */
import { Translation } from '@orvel/content';
import { ConfirmOnDevicePill } from '../../components/device/ConfirmOnDevicePill.tsx';
import type { AppDevice } from '../../state/AppDevice.ts';
import { ConfirmActionOnDevice } from './ConfirmActionOnDevice.tsx';
import { useAuthConfirmation } from './useAuthConfirmation.ts';

/** The device asks where the passphrase will be typed. */
export const PassphraseSource = ({ device }: { device: AppDevice }) => {
  const reason = useAuthConfirmation(device);
  // `unread` has no heading of its own here and falls to the ordinary one.
  const id = reason === 'empty' ? 'TR_CONFIRM_PASSPHRASE_SOURCE' : 'TR_SELECT_PASSPHRASE_SOURCE';
  return (
    <ConfirmActionOnDevice
      device={device}
      header={!reason && <ConfirmOnDevicePill device={device} />}
      heading={<Translation id={id} values={{ deviceLabel: device.label }} />}
      data-test="@modal/passphrase-source"
    />
  );
};

/**
 * Looked up by the reason itself, so a new reason needs its text here.
 */
const CONFIRMATIONS = {
  empty: 'TR_THIS_HIDDEN_WALLET_IS_EMPTY_SOURCE',
  unread: 'TR_THIS_HIDDEN_WALLET_IS_UNREAD',
} as const;

/** The device waits for the passphrase on its own screen. */
export const PassphraseOnDevice = ({ device }: { device: AppDevice }) => {
  const reason = useAuthConfirmation(device);
  const id = reason === 'empty' ? 'TR_CONFIRM_EMPTY_HIDDEN_WALLET_ON' : 'TR_ENTER_PASSPHRASE_ON_DEVICE_LABEL';
  return (
    <ConfirmActionOnDevice
      device={device}
      header={!reason && <ConfirmOnDevicePill device={device} animated={false} />}
      heading={<Translation id={id} values={{ deviceLabel: device.label }} />}
      description={<Translation id={reason ? CONFIRMATIONS[reason] : 'TR_PASSPHRASE_CASE_SENSITIVE'} />}
      data-test="@modal/enter-passphrase-on-device"
    />
  );
};
