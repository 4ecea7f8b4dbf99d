/*
 * Offers another go at `changePin` after a PIN mismatch. The button starts the action and swaps
 * the dialog for a loader while the call runs; if the component is still mounted when it ends, the
 * dialog comes back.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { changePin } from '../../actions/device/changePin.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import { Loading } from '../../components/common/Loading.tsx';
import { useActions } from '../../hooks/useActions.ts';
import styles from './prompt.module.css';

export const PinMismatch = () => {
  const actions = useActions({ changePin });
  const [isRetrying, setIsRetrying] = useState(false);
  const retry = async () => {
    // Set before the wait, so that the button is gone during the call and can't start a second
    // one.
    setIsRetrying(true);
    await actions.changePin();
    // Still here only when the call has failed before the device asked anything.
    setIsRetrying(false);
  };

  if (isRetrying) return <Loading embeddable />;
  return (
    <AppModal
      embeddable
      size="tiny"
      heading={<Translation id="TR_PIN_MISMATCH_HEADING" />}
      description={<Translation id="TR_PIN_MISMATCH_TEXT" />}
      data-test="@pin-mismatch"
    >
      <Image image="UNI_ERROR" className={styles.picture} />
      <Button data-test="@pin-mismatch/try-again-button" onClick={() => void retry()}>
        <Translation id="TR_TRY_AGAIN" />
      </Button>
    </AppModal>
  );
};
