/*
 * Offers to install a downloaded update now, with a restart, or later. "Later" and cancelling do
 * the same: they only hide the window, and no other action is called, so this dialog itself
 * neither discards nor postpones anything in the store.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { installUpdate } from '../../actions/updates/desktopUpdateActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { UpdateModal, type UpdateModalProps } from './UpdateModal.tsx';

export const Ready = ({ hideWindow }: UpdateModalProps) => {
  const actions = useActions({ installUpdate });
  return (
    <UpdateModal
      heading="TR_UPDATE_MODAL_UPDATE_DOWNLOADED"
      title="TR_UPDATE_MODAL_INSTALL_NOW_OR_LATER"
      description="TR_UPDATE_MODAL_RESTART_NEEDED"
      onCancel={hideWindow}
      buttons={
        <>
          <Button variant="secondary" onClick={hideWindow}>
            <Translation id="TR_UPDATE_MODAL_INSTALL_LATER" />
          </Button>
          <Button onClick={actions.installUpdate}>
            <Translation id="TR_UPDATE_MODAL_INSTALL_AND_RESTART" />
          </Button>
        </>
      }
    />
  );
};
