/*
 * Lets the user skip the backup or the PIN step after a second question. SkipStep keeps whether
 * the dialog is open, and the variant picks from VARIANTS both the wording and the step to jump
 * to. Confirming calls goToStep; declining only closes the dialog.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { goToStep } from '../../actions/onboarding/onboardingActions.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { ButtonSkip } from '../../components/setup/buttons.tsx';
import { useActions } from '../../hooks/useActions.ts';
import styles from './steps/steps.module.css';

/**
 * Skipping the backup leads to set-pin, skipping the PIN leads to coins. The Variant type is
 * derived from these keys, so a new entry becomes a valid variant by itself.
 */
const VARIANTS = {
  backup: { label: 'TR_SKIP_BACKUP', next: 'set-pin' },
  pin: { label: 'TR_SKIP_PIN', next: 'coins' },
} as const;

type Variant = keyof typeof VARIANTS;

const SkipStepConfirmation = ({ variant, onClose }: { variant: Variant; onClose(): void }) => {
  const actions = useActions({ goToStep });
  // The same label serves as heading and as text of the confirming button.
  const { label, next } = VARIANTS[variant];
  return (
    <AppModal
      size="small"
      cancelable
      onCancel={onClose}
      heading={<Translation id={label} />}
      bottomBar={
        <div className={styles.decision}>
          <Button
            variant="danger"
            fullWidth
            data-test="@onboarding/skip-button-confirm"
            onClick={() => actions.goToStep(next)}
          >
            <Translation id={label} />
          </Button>
          <Button variant="secondary" fullWidth onClick={onClose}>
            <Translation id="TR_DONT_SKIP" />
          </Button>
        </div>
      }
    >
      <Translation id="TR_DO_YOU_REALLY_WANT_TO_SKIP" />
    </AppModal>
  );
};

/** The link that skips a step, after asking once more. */
export const SkipStep = ({ variant }: { variant: Variant }) => {
  // The dialog is mounted only while this is true, so each opening starts afresh.
  const [isAsking, setIsAsking] = useState(false);
  return (
    <>
      <ButtonSkip onClick={() => setIsAsking(true)}>
        <Translation id={variant === 'pin' ? 'TR_SKIP' : 'TR_SKIP_BACKUP'} />
      </ButtonSkip>
      {isAsking && <SkipStepConfirmation variant={variant} onClose={() => setIsAsking(false)} />}
    </>
  );
};
