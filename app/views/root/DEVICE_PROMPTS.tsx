/*
 * Assigns a dialog to each kind of request a device can wait on, so that choosing one is a lookup
 * by string. The keys mix UI events, button request codes and word request types, and several of
 * them share one component, which gets the device as its prop. The record's type promises a
 * component for every string, yet an unlisted key gives undefined, so whoever looks one up must
 * allow for having nothing to show.
 */
import type { ComponentType } from 'react';
import type { AppDevice } from '../../state/AppDevice.ts';
import { ConfirmActionOnDevice } from '../device/ConfirmActionOnDevice.tsx';
import { Passphrase } from '../device/Passphrase.tsx';
import { PassphraseOnDevice, PassphraseSource } from '../device/PassphraseOnDevice.tsx';
import { PinInvalid } from '../device/PinInvalid.tsx';
import { PinModal } from '../device/PinModal.tsx';
import { WordAdvancedModal, WordModal } from '../device/WordModal.tsx';
import { ConfirmFingerprint } from '../firmware/ConfirmFingerprint.tsx';
import { ReviewTransaction } from '../send/review/ReviewTransaction.tsx';

/** What is shown while a device waits for the user, by the modal's window type. */
export const DEVICE_PROMPTS: Record<string, ComponentType<{ device: AppDevice }>> = {
  'ui-request_pin': PinModal,
  'ui-invalid_pin': PinInvalid,

  'ui-request_passphrase': Passphrase,
  'ui-request_passphrase_on_device': PassphraseOnDevice,
  ButtonRequest_PassphraseEntry: PassphraseOnDevice,
  ButtonRequest_PassphraseType: PassphraseSource,

  WordRequestType_Plain: WordModal,
  // Wrapped to fix the number of keys. As the wrapper is created once with the table, React sees
  // the same component type in each render and keeps its state; one made during rendering would be
  // mounted anew.
  WordRequestType_Matrix6: () => <WordAdvancedModal count={6} />,
  // Same dialog as for six keys, with the full block of nine.
  WordRequestType_Matrix9: () => <WordAdvancedModal count={9} />,

  ButtonRequest_ConfirmOutput: ReviewTransaction,
  ButtonRequest_SignTx: ReviewTransaction,
  ButtonRequest_FeeOverThreshold: ReviewTransaction,
  // A request without a code, which only a payment has a dialog for.
  '': ReviewTransaction,

  ButtonRequest_FirmwareCheck: ConfirmFingerprint,

  ButtonRequest_ConfirmWord: ConfirmActionOnDevice,
  ButtonRequest_FirmwareUpdate: ConfirmActionOnDevice,
  ButtonRequest_MnemonicInput: ConfirmActionOnDevice,
  ButtonRequest_MnemonicWordCount: ConfirmActionOnDevice,
  ButtonRequest_Other: ConfirmActionOnDevice,
  ButtonRequest_PinEntry: ConfirmActionOnDevice,
  ButtonRequest_ProtectCall: ConfirmActionOnDevice,
  ButtonRequest_RecoveryHomepage: ConfirmActionOnDevice,
  ButtonRequest_ResetDevice: ConfirmActionOnDevice,
  ButtonRequest_Success: ConfirmActionOnDevice,
  ButtonRequest_UnknownDerivationPath: ConfirmActionOnDevice,
  ButtonRequest_Warning: ConfirmActionOnDevice,
  ButtonRequest_WipeDevice: ConfirmActionOnDevice,
};
