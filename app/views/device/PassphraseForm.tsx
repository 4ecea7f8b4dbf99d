/*
 * Takes a passphrase from the field and passes it to `onSubmit`, by the submit button or by Enter.
 * The field is uncontrolled and reports its text into `value`; the length check, the strength bars
 * and the state of the buttons are worked out from that on each render. A parent can add a consent
 * tick, a way to type on the device and a way back.
 */
import { Button, Checkbox } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Expand } from '../../components/common/Expand.tsx';
import { MAX_LENGTH } from '../../tables/MAX_LENGTH.ts';
import { PassphraseField } from './PassphraseField.tsx';
import styles from './PassphraseForm.module.css';
import { PasswordStrengthIndicator } from './PasswordStrengthIndicator.tsx';

export interface PassphraseFormProps {
  submitLabel: MessageId;
  /** The user has to tick that a passphrase can't be retrieved. */
  authConfirmation?: boolean;
  offerPassphraseOnDevice?: boolean;
  /** Only the field is shown, and it doesn't take the focus. */
  isFolded?: boolean;
  /**
   * `passphraseOnDevice` comes as true only from the on-device button, together with an empty
   * `value`; the other paths leave it out.
   */
  onSubmit(value: string, passphraseOnDevice?: boolean): void;
  recreateWallet?(): void;
}

/** The device gets it decomposed, where an accent is a character of its own. */
const countBytes = (passphrase: string) => new TextEncoder().encode(passphrase.normalize('NFKD')).length;

export const PassphraseForm = ({
  submitLabel,
  authConfirmation,
  offerPassphraseOnDevice,
  isFolded,
  onSubmit,
  recreateWallet,
}: PassphraseFormProps) => {
  const form = useRef<HTMLDivElement>(null);
  const [value, setValue] = useState('');
  const [isUnderstood, setIsUnderstood] = useState(false);
  const isEnabled = isUnderstood || !authConfirmation;
  // The limit counts bytes after decomposition: `é` turns into `e` and a combining accent, 1 + 2 =
  // 3 bytes, though the user sees one character.
  const isTooLong = countBytes(value) > MAX_LENGTH.PASSPHRASE;
  // Text that is too long blocks what would send it. The on-device button looks at `isEnabled`
  // alone, as it sends none of the text.
  const canSubmit = isEnabled && !isTooLong;

  // An effect event sees the `value` and `canSubmit` of the latest render, so the listener below
  // needs to be added only once.
  const onKeyDown = useEffectEvent(({ key, repeat, isComposing, target }: KeyboardEvent) => {
    // A repeat is the Enter that has sent the PIN; while composing, Enter picks a character.
    if (key !== 'Enter' || repeat || isComposing || !canSubmit) return;
    // Buttons, and fields beside the dialog, have their own use for it.
    const control = target instanceof Element ? target.closest('button, a, input, textarea') : null;
    // With the focus on no control, Enter still submits. Of the controls only an `input` inside
    // this form does; a focused button gets its own click, so `onSubmit` isn't called twice.
    if (!control || (control.matches('input') && form.current?.contains(control))) onSubmit(value);
  });
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);

  return (
    <div ref={form} className={styles.form}>
      <PassphraseField autoFocus={!isFolded} isTooLong={isTooLong} onChange={setValue} />
      {!isTooLong && <PasswordStrengthIndicator password={value} />}
      {authConfirmation && (
        <Checkbox
          className={styles.consent}
          isChecked={isUnderstood}
          data-test="@passphrase/confirm-checkbox"
          onClick={() => setIsUnderstood(!isUnderstood)}
        >
          <Translation id="TR_I_UNDERSTAND_PASSPHRASE" />
        </Checkbox>
      )}
      <Expand isOpen={!isFolded} className={styles.actions}>
        <Button
          isDisabled={!canSubmit}
          data-test="@passphrase/hidden/submit-button"
          onClick={() => onSubmit(value)}
        >
          <Translation id={submitLabel} />
        </Button>
        {offerPassphraseOnDevice && (
          <Button
            variant="tertiary"
            isDisabled={!isEnabled}
            data-test="@passphrase/enter-on-device-button"
            onClick={() => onSubmit('', true)}
          >
            <Translation id="TR_ENTER_PASSPHRASE_ON_DEVICE" />
          </Button>
        )}
        {recreateWallet && (
          <Button variant="tertiary" icon="ARROW_LEFT" onClick={() => recreateWallet()}>
            <Translation id="TR_TRY_AGAIN" />
          </Button>
        )}
      </Expand>
    </div>
  );
};
