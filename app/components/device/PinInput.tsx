/*
 * Collects a PIN as a string of key positions and hands it over on submit. Clicks on the Keypad
 * and key presses from useKeypadKeys go through the same three functions, so both change one
 * state. The screen shows a dot for each position, and the string is cleared as soon as it is
 * handed over.
 */
import { Button, Icon, Input } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { MAX_LENGTH } from '../../tables/MAX_LENGTH.ts';
import { Keypad } from './Keypad.tsx';
import styles from './matrix.module.css';
import { useKeypadKeys } from './useKeypadKeys.ts';

const InputPin = ({ value, onDeleteClick }: { value: string; onDeleteClick(): void }) => {
  const { translationString } = useTranslation();
  return (
    <Input
      isDisabled
      readOnly
      noTopLabel
      noError
      value={'●'.repeat(value.length)}
      aria-label={translationString('TR_ENTER_PIN')}
      data-test="@pin/value"
      innerAddon={
        <Icon
          icon="BACK"
          color={value ? 'var(--TYPE_DARK_GREY)' : 'var(--TYPE_LIGHT_GREY)'}
          aria-label={translationString('TR_BACKSPACE')}
          onClick={onDeleteClick}
        />
      }
    />
  );
};

interface Props {
  isSubmitting?: boolean;
  /** Gets the positions that were pressed. */
  onPinSubmit(pin: string): void;
}

export const PinInput = ({ isSubmitting, onPinSubmit }: Props) => {
  const [pin, setPin] = useState('');
  // Builds on the latest state, so two quick presses both count: '7' and then '9' give '79'.
  // Positions past the maximum length are cut off.
  const append = (position: string) => setPin((pin) => (pin + position).slice(0, MAX_LENGTH.PIN));
  // On an empty PIN, slice gives an empty string again, so no check is needed.
  const removeLast = () => setPin((pin) => pin.slice(0, -1));
  const submit = () => {
    // A second PIN would answer the device's next question, and spend an attempt.
    if (isSubmitting) return;
    onPinSubmit(pin);
    setPin('');
  };
  // The hook also prevents the default action of a key, so Enter submits once even when a button
  // has the focus.
  useKeypadKeys({ onDigit: append, onBackspace: removeLast, onEnter: submit });

  return (
    <div className={styles.controls}>
      <InputPin value={pin} onDeleteClick={removeLast} />
      <Keypad isBlurred={isSubmitting} dataTest="@pin/input" onPress={append} />
      <Button fullWidth isDisabled={isSubmitting} data-test="@pin/submit-button" onClick={submit}>
        <Translation id={isSubmitting ? 'TR_VERIFYING_PIN' : 'TR_ENTER_PIN'} />
      </Button>
    </div>
  );
};
