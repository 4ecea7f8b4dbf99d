/*
 * Asks the person for whatever the running task is waiting for, and renders nothing while the
 * session has no question. A PIN or a passphrase gets a modal form, which keeps its input in local
 * state and hands it to the session's actions on submit. Any other question ends in a pill that
 * points to the device. Nothing is checked against the device here: a wrong PIN comes back from
 * the session as a new question with isRepeated set. All three ways out lead to actions.cancel.
 */
import { Button, ButtonPin, ConfirmOnDevice, Input, Modal, P } from '@orvel/components';
import { type FormEvent, useState } from 'react';
import { getWalletDevice, type Session, type SessionActions } from './createSession.ts';
import styles from './Questions.module.css';
import { takeFocus } from './takeFocus.ts';

/** The places on the device's screen, as on a number pad. */
const PLACES = [
  ['7', 'Top left'],
  ['8', 'Top middle'],
  ['9', 'Top right'],
  ['4', 'Middle left'],
  ['5', 'Centre'],
  ['6', 'Middle right'],
  ['1', 'Bottom left'],
  ['2', 'Bottom middle'],
  ['3', 'Bottom right'],
] as const;

/** In bytes; no device takes more. */
const LONGEST_PASSPHRASE = 50;

interface PinProps {
  isRepeated: boolean;
  actions: SessionActions;
}

/**
 * Collects places, not digits: a click at the top left adds “7”, whatever digit the device shows
 * there. So the string that is submitted is not the PIN itself, and it makes sense only together
 * with the layout on the device's screen. The field takes the same places from a keyboard and
 * drops everything but 1 to 9. After a wrong PIN it is marked as an error until the first new
 * place is entered.
 */
const PinQuestion = ({ isRepeated, actions }: PinProps) => {
  const [places, setPlaces] = useState('');
  const submit = (event: FormEvent) => {
    event.preventDefault();
    // An empty answer is held back here too, not just by the disabled button.
    if (places) actions.answerPin(places);
  };
  return (
    <Modal size="tiny" heading="Your PIN" cancelable onCancel={actions.cancel}>
      <form onSubmit={submit}>
        <P size="small" className={styles.text}>
          {isRepeated
            ? 'That PIN was wrong. The digits have moved: look at your device again.'
            : 'Your device shows where each digit is. Click the same places here.'}
        </P>
        <Input
          noTopLabel
          noError
          type="password"
          aria-label="PIN"
          innerRef={takeFocus}
          value={places}
          state={isRepeated && !places ? 'error' : undefined}
          onChange={({ currentTarget }) => setPlaces(currentTarget.value.replace(/[^1-9]/g, ''))}
          clearButton
          onClear={() => setPlaces('')}
        />
        <div className={styles.keypad}>
          {PLACES.map(([place, name]) => (
            <ButtonPin key={place} aria-label={name} onClick={() => setPlaces(places + place)} />
          ))}
        </div>
        <Button type="submit" fullWidth isDisabled={!places}>
          Unlock
        </Button>
      </form>
    </Modal>
  );
};

/**
 * Unlike the PIN, an empty passphrase is a valid answer and is sent as it is: it stands for the
 * standard wallet.
 */
const PassphraseQuestion = ({ actions }: { actions: SessionActions }) => {
  const [passphrase, setPassphrase] = useState('');
  const [isShown, setIsShown] = useState(false);
  // The limit counts UTF-8 bytes after NFKD, which splits accents from their letters. “é” becomes
  // “e” and a combining accent, 1 + 2 = 3 bytes, so 16 of them (48 bytes) fit and 17 (51 bytes)
  // don't. Exactly 50 bytes still pass.
  const isTooLong = new TextEncoder().encode(passphrase.normalize('NFKD')).length > LONGEST_PASSPHRASE;
  const submit = (event: FormEvent) => {
    event.preventDefault();
    actions.answerPassphrase(passphrase);
  };
  return (
    <Modal size="tiny" heading="Your passphrase" cancelable onCancel={actions.cancel}>
      <form onSubmit={submit}>
        <P size="small" className={styles.text}>
          {isTooLong
            ? `This is too long: no device takes more than ${LONGEST_PASSPHRASE} characters, and accents count too.`
            : 'Each passphrase opens a wallet of its own. Leave it empty for your standard wallet.'}
        </P>
        <Input
          noTopLabel
          noError
          type={isShown ? 'text' : 'password'}
          state={isTooLong ? 'error' : undefined}
          aria-label="Passphrase"
          innerRef={takeFocus}
          innerAddon={
            // A mistyped passphrase opens a wallet too, which nobody would find again.
            <Button
              variant="tertiary"
              icon={isShown ? 'HIDE' : 'SHOW'}
              aria-label={isShown ? 'Hide the passphrase' : 'Show the passphrase'}
              onClick={() => setIsShown(!isShown)}
            />
          }
          value={passphrase}
          onChange={({ currentTarget }) => setPassphrase(currentTarget.value)}
        />
        <Button type="submit" fullWidth isDisabled={isTooLong} className={styles.submit}>
          {passphrase ? 'Open this wallet' : 'Open standard wallet'}
        </Button>
      </form>
    </Modal>
  );
};

interface Props {
  session: Session;
  actions: SessionActions;
}

/** What the running task waits for. */
export const Questions = ({ session, actions }: Props) => {
  const { question, devices } = session;
  if (!question) return null;
  if (question.type === 'pin') return <PinQuestion {...question} actions={actions} />;
  if (question.type === 'passphrase') return <PassphraseQuestion actions={actions} />;
  // The last device in the list steps in when there is no wallet device to be found. Only an
  // acquired device is asked for its features; with any other the model stays undefined.
  const device = getWalletDevice(session) ?? devices.at(-1);
  return (
    <div role="alert" className={styles.pill}>
      <ConfirmOnDevice
        title="Continue on device"
        brenikModel={device?.type === 'acquired' ? device.features.major_version : undefined}
        onCancel={actions.cancel}
      />
    </div>
  );
};
