/*
 * Lets the user search the English BIP39 word list and passes the chosen word on. Mounting all
 * 2048 options would be slow, so MenuList replaces the select's own list and mounts just the rows
 * near the view.
 */
import { Select } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import styles from './WordInput.module.css';

const OPTIONS = wordlist.map((word) => ({ label: word, value: word }));
/**
 * The rows are placed by this height, so it has to match what they really take up. Five visible
 * rows make the menu 5 × 34 = 170 pixels high.
 */
const ROW_HEIGHT = 34;
const VISIBLE_ROWS = 5;

/** Mounts the rows in view, and the highlighted one, which the select scrolls to. */
const MenuList = ({ children, focusedIndex }: { children: ReactNode; focusedIndex: number }) => {
  const list = useRef<HTMLDivElement>(null);
  const [firstInView, setFirstInView] = useState(0);
  useEffect(() => {
    const scroller = list.current?.parentElement;
    if (!scroller) return;
    // At a scrollTop of 340 the first row is 340 / 34 = 10. Scrolling within a row gives the same
    // number and changes no state.
    const follow = () => setFirstInView(Math.floor(scroller.scrollTop / ROW_HEIGHT));
    scroller.addEventListener('scroll', follow);
    return () => scroller.removeEventListener('scroll', follow);
  }, []);

  const rows = children as ReactNode[];
  // Two spare rows are kept above the view and three below: with row 10 on top, rows 8 to 17 are
  // mounted. The minimum matters when typing shortens the list: 100 with 8 rows left becomes 3, so
  // the window starts at 1.
  const first = Math.min(firstInView, rows.length - VISIBLE_ROWS) - 2;
  return (
    <div ref={list} className={styles.list} style={{ height: rows.length * ROW_HEIGHT }}>
      {rows.flatMap((row, index) =>
        index === focusedIndex || (index >= first && index < first + VISIBLE_ROWS + 5) ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place
          <div key={index} className={styles.row} style={{ top: index * ROW_HEIGHT, height: ROW_HEIGHT }}>
            {row}
          </div>
        ) : (
          []
        ),
      )}
    </div>
  );
};

/** Takes the words of a recovery seed, one at a time, and keeps none. */
export const WordInput = ({ onSubmit }: { onSubmit(word: string): void }) => {
  const { translationString } = useTranslation();
  const hint = translationString('TR_CHECK_YOUR_DEVICE');
  return (
    <Select
      autoFocus
      isSearchable
      className={styles.field}
      options={OPTIONS}
      value={null}
      controlShouldRenderValue={false}
      placeholder={hint}
      aria-label={hint}
      filterOption={({ value }, typed) => value.startsWith(typed.trim().toLowerCase())}
      noOptionsMessage={(word) => <Translation id="TR_WORD_DOES_NOT_EXIST" values={{ word }} />}
      maxMenuHeight={VISIBLE_ROWS * ROW_HEIGHT}
      components={{ MenuList }}
      data-test="@word-input-select"
      onChange={(option) => option && onSubmit(option.value)}
    />
  );
};
