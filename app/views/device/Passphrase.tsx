/*
 * Handles a device's request for a passphrase. Depending on the state it confirms a passphrase
 * entered before, unlocks a known wallet, offers the choice between wallets, or asks for a hidden
 * one. All paths share one `form` object, whose submit marks the request as answered and passes
 * the value on.
 */
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { onAuthConfirmCancel, onPassphraseSubmit } from '../../actions/modal/modalActions.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { ModalState } from '../../state/ModalState.ts';
import { getDeviceInstances } from '../../utils/device/getDeviceInstances.ts';
import { PassphraseForm } from './PassphraseForm.tsx';
import { useAuthConfirmation } from './useAuthConfirmation.ts';
import { WalletChoice } from './WalletChoice.tsx';

/**
 * Heading and description, in the order in which they are destructured below.
 */
const UNLOCK = ['TR_ENTER_PASSPHRASE', 'TR_UNLOCK'] as const;
/**
 * The keys are the reasons that `useAuthConfirmation` can return.
 */
const CONFIRMATIONS = {
  empty: ['TR_CONFIRM_EMPTY_HIDDEN_WALLET', 'TR_THIS_HIDDEN_WALLET_IS_EMPTY'],
  unread: ['TR_CONFIRM_PASSPHRASE', 'TR_THIS_HIDDEN_WALLET_IS_UNREAD'],
} as const;

/** Asks which wallet to open, or for the passphrase of one that is known. */
export const Passphrase = ({ device }: { device: AppDevice }) => {
  const actions = useActions({ onPassphraseSubmit, onAuthConfirmCancel });
  // Compared by identity, so a new request counts as new even if its content equals the last one.
  const request = useSelector(({ modal }) => modal, Object.is);
  const hasStandardWallet = useSelector(({ devices }) =>
    getDeviceInstances(device, devices).some(({ useEmptyPassphrase }) => useEmptyPassphrase),
  );
  const reason = useAuthConfirmation(device);
  const [answered, setAnswered] = useState<ModalState>();
  // Hides the dialog from the answer until another request object arrives. It must stay below the
  // hooks, which React needs to run in the same order on each render.
  if (answered === request) return null;

  const form = {
    offerPassphraseOnDevice: !!device.features?.capabilities.includes('Capability_PassphraseEntry'),
    onSubmit: (value: string, passphraseOnDevice = false) => {
      setAnswered(request);
      actions.onPassphraseSubmit(value, passphraseOnDevice);
    },
  };

  // A reason to confirm wins over a known `state`, and only then can the user start over through
  // `recreateWallet`.
  if (reason || device.state) {
    const [heading, description] = reason ? CONFIRMATIONS[reason] : UNLOCK;
    return (
      <AppModal
        size="tiny"
        heading={<Translation id={heading} />}
        description={<Translation id={description} />}
      >
        <PassphraseForm
          {...form}
          submitLabel="TR_CONFIRM_PASSPHRASE"
          authConfirmation={!!reason}
          recreateWallet={reason ? actions.onAuthConfirmCancel : undefined}
        />
      </AppModal>
    );
  }
  // While the standard wallet isn't open, both kinds are offered; after that only a hidden one is
  // left to open.
  if (!hasStandardWallet) return <WalletChoice {...form} />;
  return (
    <AppModal
      size="tiny"
      heading={<Translation id="TR_PASSPHRASE_HIDDEN_WALLET" />}
      description={<Translation id="TR_HIDDEN_WALLET_MODAL_DESCRIPTION" />}
    >
      <PassphraseForm {...form} submitLabel="TR_ACCESS_HIDDEN_WALLET" />
    </AppModal>
  );
};
