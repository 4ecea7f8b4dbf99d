/*
 * Asks whether to leave the early access program, and after a yes shows a second dialog that
 * offers a download of the stable version. A local flag switches between the two, so the answer is
 * remembered only as long as the component stays mounted. Neither dialog passes onCancel, so the
 * user has to choose one of the buttons.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { allowPrerelease } from '../../actions/updates/desktopUpdateActions.ts';
import { Image } from '../../components/common/Image.tsx';
import { LinkButton } from '../../components/common/LinkButton.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { URLS } from '../../tables/URLS.ts';
import { UpdateModal, type UpdateModalProps } from './UpdateModal.tsx';

export const EarlyAccessDisable = ({ hideWindow }: UpdateModalProps) => {
  const actions = useActions({ allowPrerelease });
  const { report } = useAnalytics();
  const [hasLeft, setLeft] = useState(false);

  // Leaving turns pre-releases off but keeps the window open, because the follow-up dialog takes
  // its place in the same component.
  const leave = () => {
    report({ type: 'settings/general/early-access', payload: { allowPrerelease: false } });
    actions.allowPrerelease(false);
    setLeft(true);
  };

  // Only the secondary button hides the window here. The link reports its click in the capture
  // phase, before handlers further inside see the event, and doesn't call hideWindow.
  if (hasLeft)
    return (
      <UpdateModal
        picture={<Image image="UNI_SUCCESS" />}
        title="TR_EARLY_ACCESS_LEFT_TITLE"
        description="TR_EARLY_ACCESS_LEFT_DESCRIPTION"
        buttons={
          <>
            <Button variant="secondary" onClick={hideWindow}>
              <Translation id="TR_EARLY_ACCESS_SKIP_REINSTALL" />
            </Button>
            <LinkButton
              href={URLS.ORVEL_URL}
              icon="EXTERNAL_LINK"
              alignIcon="right"
              onClickCapture={() => report({ type: 'settings/general/early-access/download-stable' })}
            >
              <Translation id="TR_EARLY_ACCESS_REINSTALL" />
            </LinkButton>
          </>
        }
      />
    );

  return (
    <UpdateModal
      picture={<Image image="EARLY_ACCESS_DISABLE" width={60} height={60} />}
      title="TR_EARLY_ACCESS_DISABLE_CONFIRM_TITLE"
      description="TR_EARLY_ACCESS_DISABLE_CONFIRM_DESCRIPTION"
      buttons={
        <>
          <Button variant="secondary" onClick={hideWindow}>
            <Translation id="TR_EARLY_ACCESS_STAY_IN" />
          </Button>
          <Button onClick={leave}>
            <Translation id="TR_EARLY_ACCESS_DISABLE" />
          </Button>
        </>
      }
    />
  );
};
