import { Icon, Input } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { type ClipboardEvent, useState } from 'react';
import styles from './PassphraseField.module.css';

interface Props {
  autoFocus?: boolean;
  isTooLong?: boolean;
  onChange(value: string): void;
}

/** The width of each character, so that the caret stands between their dots. */
const measureCharacters = (input: HTMLInputElement): number[] => {
  const context = new OffscreenCanvas(1, 1).getContext('2d')!;
  const { fontWeight, fontSize, fontFamily } = getComputedStyle(input);
  context.font = `${fontWeight} ${fontSize} ${fontFamily}`;
  return Array.from(
    new Intl.Segmenter().segment(input.value),
    ({ segment }) => context.measureText(segment).width,
  );
};

/** The clipboard is emptied, so that a paste doesn't bring in some older text unseen. */
const keepFromClipboard = (event: ClipboardEvent) => {
  event.preventDefault();
  event.clipboardData.setData('text/plain', '');
  const { selectionStart, selectionEnd } = event.target as HTMLInputElement;
  if (event.type === 'cut' && selectionStart !== selectionEnd) document.execCommand('delete');
};

/**
 * A plain field whose text is transparent under a row of dots. Chromium's own masking (password fields and
 * `-webkit-text-security`) miscounts behind an emoji: keys land in the wrong place, and a dead key cuts the emoji
 * in half. The field is uncontrolled, as React writes a controlled value into the markup.
 */
export const PassphraseField = ({ autoFocus, isTooLong, onChange }: Props) => {
  const { translationString } = useTranslation();
  const [isShown, setIsShown] = useState(false);
  const [widths, setWidths] = useState<number[]>([]);
  const [scrollLeft, setScrollLeft] = useState(0);
  const hint = translationString('TR_ENTER_PASSPHRASE');

  return (
    <div className={styles.field}>
      <Input
        noTopLabel
        monospace
        autoFocus={autoFocus}
        className={isShown ? undefined : styles.masked}
        textIndent={[0, 20]}
        placeholder={hint}
        aria-label={hint}
        state={isTooLong ? 'error' : undefined}
        noError={!isTooLong}
        bottomText={isTooLong && <Translation id="TR_PASSPHRASE_TOO_LONG" />}
        data-test="@passphrase/input"
        onChange={({ target }) => {
          setWidths(measureCharacters(target));
          onChange(target.value);
        }}
        onScroll={({ currentTarget }) => setScrollLeft(currentTarget.scrollLeft)}
        onCopy={isShown ? undefined : keepFromClipboard}
        onCut={isShown ? undefined : keepFromClipboard}
        // Dragged text is drawn in clear.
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
      {!isShown && (
        <div className={styles.dots} data-test="@passphrase/dots">
          {widths.map((width, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
            <span key={index} style={{ width, translate: -scrollLeft }} />
          ))}
        </div>
      )}
    </div>
  );
};
