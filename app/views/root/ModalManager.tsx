/*
 * Turns the modal state in the store into at most one element. The modal's context picks the
 * branch: prompts for a device come from one table, dialogs of the user's from another, and a
 * confirmation has a single screen of its own. Dialogs receive their payload spread as props
 * together with a bound `onCancel`, while a device prompt receives only the wallet it concerns.
 * `EmbeddedModalContext` wraps whichever is drawn, so a dialog can learn where it sits without a
 * prop.
 */
import { type ComponentType, Suspense } from 'react';
import { onCancel } from '../../actions/modal/modalActions.ts';
import { EmbeddedModalContext } from '../../components/common/AppModal.tsx';
import type { DialogProps, DialogType } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { findAskingWallet } from '../../utils/device/findAskingWallet.ts';
import { NoBackup } from '../device/NoBackup.tsx';
import { DEVICE_PROMPTS } from './DEVICE_PROMPTS.tsx';
import { DIALOGS } from './screens.ts';

const OpenModal = () => {
  // The wallet is looked up only for a device prompt; in the other contexts `device` stays
  // undefined.
  const { modal, device } = useSelector((state) => ({
    modal: state.modal,
    device:
      state.modal.context === '@modal/context-device'
        ? findAskingWallet(state, state.modal.device)
        : undefined,
  }));
  const actions = useActions({ onCancel });

  switch (modal.context) {
    case '@modal/context-device': {
      const Prompt = DEVICE_PROMPTS[modal.windowType ?? ''];
      // A window type without an entry, or a wallet that can't be found, draws nothing.
      return Prompt && device ? <Prompt device={device} /> : null;
    }
    case '@modal/context-device-confirmation':
      return modal.windowType === 'no-backup' ? <NoBackup /> : null;
    case '@modal/context-user': {
      const Dialog = DIALOGS[modal.payload.type] as ComponentType<DialogProps<DialogType>> | undefined;
      // Without the key, a dialog that is replaced would stay mounted while the next one loads.
      return (
        <Suspense key={modal.payload.type}>
          {Dialog && <Dialog {...modal.payload} onCancel={actions.onCancel} />}
        </Suspense>
      );
    }
    default:
      return null;
  }
};

/** Shows the one open modal. Without `background`, prompts are drawn for a foreground application's frame. */
export const ModalManager = ({ background = true }: { background?: boolean }) => (
  <EmbeddedModalContext value={!background}>
    <OpenModal />
  </EmbeddedModalContext>
);
