/*
 * Asks for what the running task waits for: an action on the device, a PIN or a passphrase. With
 * 'device', or without a question, it just points to the device. Otherwise a modal collects text
 * and hands it to the matching action. For a PIN that text holds places on the keypad and not the
 * digits themselves, which the device alone shows.
 */
import { Button, ButtonPin, ConfirmOnDevice, Input, Modal, P } from '@orvel/components';
import { type FormEvent, useState } from 'react';
import type { Actions, Session } from './createSession.ts';
import styles from './Question.module.css';
import { takeFocus } from './takeFocus.ts';

/** The places on the device's screen are numbered as on a number pad. */
const PLACES = ['Top', 'Middle', 'Bottom'].flatMap((row, y) =>
  ['left', 'centre', 'right'].map((column, x) => ({ place: 7 - 3 * y + x, name: `${row} ${column}` })),
);

const HINTS = {
  pin: 'Your device shows where each digit is. Click the same places here.',
  pinAgain: 'That PIN was wrong. The digits have moved: look at your device again.',
  passphrase: 'Each passphrase opens a wallet of its own. Leave it empty for your standard wallet.',
};

/** What the running task waits for. */
export const Question = ({
  session: { question, devices },
  actions,
}: {
  session: Session;
  actions: Actions;
}) => {
  // Must stay above the early return, as React needs the same hooks on each render. For a PIN, a
  // click on "Top left" adds 7 - 3 * 0 + 0 = 7, and one on "Bottom right" adds 7 - 3 * 2 + 2 = 3.
  const [text, setText] = useState('');
  const device = devices.at(-1);
  const model = device?.type === 'acquired' ? device.features.major_version : undefined;
  if (!question || question === 'device')
    return (
      <div role="alert" className={styles.pill}>
        <ConfirmOnDevice title="Continue on device" brenikModel={model} onCancel={actions.cancel} />
      </div>
    );

  // Both 'pin' and 'pinAgain' ask for a PIN. An empty passphrase may be submitted, an empty PIN
  // may not.
  const isPin = question !== 'passphrase';
  const submit = (event: FormEvent) => {
    event.preventDefault();
    (isPin ? actions.answerPin : actions.answerPassphrase)(text);
  };
  return (
    <Modal size="tiny" heading={isPin ? 'Your PIN' : 'Your passphrase'} cancelable onCancel={actions.cancel}>
      <form className={styles.form} onSubmit={submit}>
        <P size="small">{HINTS[question]}</P>
        <Input
          noTopLabel
          noError
          type="password"
          aria-label={isPin ? 'PIN' : 'Passphrase'}
          innerRef={takeFocus}
          value={text}
          onChange={({ target: { value } }) => setText(isPin ? value.replace(/[^1-9]/g, '') : value)}
        />
        {isPin && (
          <div className={styles.keypad}>
            {PLACES.map(({ place, name }) => (
              <ButtonPin key={place} aria-label={name} onClick={() => setText(text + place)} />
            ))}
          </div>
        )}
        <Button type="submit" fullWidth isDisabled={isPin && !text}>
          {isPin ? 'Unlock' : 'Open this wallet'}
        </Button>
      </form>
    </Modal>
  );
};
