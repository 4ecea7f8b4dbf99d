import { Icon, Input } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { type ClipboardEvent, useState } from 'react';
import styles from './PassphraseField.module.css';

interface Props {
  autoFocus?: boolean;
  isTooLong?: boolean;
  onChange(value: string): void;
}

/** The browser would put the mask on the clipboard, and pasting that back would open another wallet. */
const copyText = (event: ClipboardEvent<HTMLInputElement>) => {
  const { value, selectionStart, selectionEnd } = event.currentTarget;
  const text = value.slice(selectionStart ?? 0, selectionEnd ?? 0);
  if (!text) return;
  event.preventDefault();
  event.clipboardData.setData('text/plain', text);
  if (event.type === 'cut') document.execCommand('delete');
};

/**
 * The browser edits the text and only draws it masked. It is no password field, which the browser would offer
 * to save, and it is uncontrolled, as React writes a controlled value into the markup.
 */
export const PassphraseField = ({ autoFocus, isTooLong, onChange }: Props) => {
  const { translationString } = useTranslation();
  const [isShown, setIsShown] = useState(false);
  const hint = translationString('TR_ENTER_PASSPHRASE');
  return (
    <Input
      noTopLabel
      monospace
      autoFocus={autoFocus}
      className={isShown ? undefined : styles.masked}
      placeholder={hint}
      aria-label={hint}
      state={isTooLong ? 'error' : undefined}
      noError={!isTooLong}
      bottomText={isTooLong && <Translation id="TR_PASSPHRASE_TOO_LONG" />}
      data-test="@passphrase/input"
      onChange={({ target }) => onChange(target.value)}
      onCopy={copyText}
      onCut={copyText}
      onDragStart={(event) => event.preventDefault()}
      innerAddon={
        <Icon
          icon={isShown ? 'HIDE' : 'SHOW'}
          size={18}
          aria-label={translationString('TR_SHOW_PASSPHRASE')}
          aria-pressed={isShown}
          data-test="@passphrase/show-toggle"
          // The field keeps its focus and its caret.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => setIsShown(!isShown)}
        />
      }
    />
  );
};
