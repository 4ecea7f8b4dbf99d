/*
 * Lets the user pick a safety level and sends it to the device once confirmed. The pick is local
 * state that starts from the level the device reports, and the button stays disabled while the two
 * are equal, so a click on a choice alone changes nothing on the device.
 */
import { Button, P, RadioButton, Warning } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { applySettings } from '../../actions/device/applySettings.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import styles from './dialogs.module.css';

export const SafetyChecks = ({ onCancel }: DialogProps<'safety-checks'>) => {
  const { device, isLocked } = useDevice();
  const actions = useActions({ applySettings });
  // No device, no features and a null level all end as undefined. Then neither choice is checked,
  // and as level equals current, nothing can be confirmed before a pick.
  const current = device?.features?.safety_checks ?? undefined;
  const [level, setLevel] = useState(current);

  const button = (
    <div className={styles.buttons}>
      <Button
        isDisabled={isLocked() || level === current}
        onClick={() => void actions.applySettings({ safety_checks: level })}
      >
        <Translation id="TR_CONFIRM" />
      </Button>
    </div>
  );

  // Three levels share two choices. PromptAlways is shown as the second one but can't be picked
  // here: a click on that choice sets PromptTemporarily, which differs from PromptAlways and so
  // enables the button.
  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      size="small"
      heading={<Translation id="TR_SAFETY_CHECKS_MODAL_TITLE" />}
      bottomBar={button}
    >
      <div className={styles.choices}>
        <RadioButton isChecked={level === 'Strict'} onClick={() => setLevel('Strict')}>
          <div className={styles.level}>
            <Translation id="TR_SAFETY_CHECKS_STRICT_LEVEL" />
            <P size="tiny">
              <Translation id="TR_SAFETY_CHECKS_STRICT_LEVEL_DESC" />
            </P>
          </div>
        </RadioButton>
        <RadioButton
          isChecked={level === 'PromptTemporarily' || level === 'PromptAlways'}
          onClick={() => setLevel('PromptTemporarily')}
        >
          <div className={styles.level}>
            <Translation id="TR_SAFETY_CHECKS_PROMPT_LEVEL" />
            <Warning>
              <Translation id="TR_SAFETY_CHECKS_PROMPT_LEVEL_WARNING" />
            </Warning>
            <P size="tiny">
              <Translation id="TR_SAFETY_CHECKS_PROMPT_LEVEL_DESC" />
            </P>
          </div>
        </RadioButton>
      </div>
    </AppModal>
  );
};
