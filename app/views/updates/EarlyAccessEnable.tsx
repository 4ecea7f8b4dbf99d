/*
 * Leads into the early access program in two steps: a confirmation that needs a ticked box, then a
 * dialog that offers an immediate check for updates. Both steps live in local state, so mounting
 * the component again starts from the unticked box. The first dialog can be cancelled, while the
 * second leaves only through its buttons.
 */
import { Button, Tooltip } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { allowPrerelease, checkForUpdates } from '../../actions/updates/desktopUpdateActions.ts';
import { CheckItem } from '../../components/common/CheckItem.tsx';
import { Image } from '../../components/common/Image.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { UpdateModal, type UpdateModalProps } from './UpdateModal.tsx';

export const EarlyAccessEnable = ({ hideWindow }: UpdateModalProps) => {
  const actions = useActions({ allowPrerelease, checkForUpdates });
  const { report } = useAnalytics();
  // Guards the join button. While it is false the button is disabled and a tooltip tells why;
  // ticking the box again takes the consent back.
  const [isConfirmed, setConfirmed] = useState(false);
  const [hasJoined, setJoined] = useState(false);

  // Pre-releases are allowed here already, before the second dialog, so skipping the check there
  // doesn't undo the joining.
  const join = () => {
    report({ type: 'settings/general/early-access', payload: { allowPrerelease: true } });
    actions.allowPrerelease(true);
    setJoined(true);
  };
  // With true the window isn't hidden from here; the check is started with true as its argument,
  // unlike the periodic one, which passes nothing. With false the window is just closed.
  const finish = (checkNow: boolean) => {
    report({ type: 'settings/general/early-access/check-for-updates', payload: { checkNow } });
    if (checkNow) actions.checkForUpdates(true);
    else hideWindow();
  };

  if (hasJoined)
    return (
      <UpdateModal
        picture={<Image image="UNI_SUCCESS" />}
        title="TR_EARLY_ACCESS_JOINED_TITLE"
        description="TR_EARLY_ACCESS_JOINED_DESCRIPTION"
        buttons={
          <>
            <Button variant="secondary" onClick={() => finish(false)}>
              <Translation id="TR_EARLY_ACCESS_SKIP_CHECK" />
            </Button>
            <Button onClick={() => finish(true)}>
              <Translation id="TR_EARLY_ACCESS_CHECK_UPDATE" />
            </Button>
          </>
        }
      />
    );

  return (
    <UpdateModal
      heading="TR_EARLY_ACCESS"
      picture={<Image image="EARLY_ACCESS" width={60} height={60} />}
      title="TR_EARLY_ACCESS_ENABLE_CONFIRM_TITLE"
      description="TR_EARLY_ACCESS_ENABLE_CONFIRM_DESCRIPTION"
      onCancel={hideWindow}
      buttons={
        <Tooltip
          placement="bottom"
          maxWidth={285}
          content={!isConfirmed && <Translation id="TR_EARLY_ACCESS_ENABLE_CONFIRM_TOOLTIP" />}
        >
          <Button isDisabled={!isConfirmed} onClick={join}>
            <Translation id="TR_EARLY_ACCESS_ENABLE_CONFIRM" />
          </Button>
        </Tooltip>
      }
    >
      <CheckItem
        title={<Translation id="TR_EARLY_ACCESS_ENABLE_CONFIRM_CHECK" />}
        isChecked={isConfirmed}
        onClick={() => setConfirmed(!isConfirmed)}
      />
    </UpdateModal>
  );
};
