/*
 * Clamps its children to a number of lines and offers a toggle only when something is cut or
 * already expanded. An observer compares the content's height with the box and keeps the answer in
 * isCut, while isExpanded lifts the clamp.
 */
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { useNames } from '../theme/NamesContext.ts';
import styles from './Truncate.module.css';

interface Props {
  lines?: number;
  children?: ReactNode;
}

/** Cuts its text to some lines, with an arrow that shows the rest. */
export const Truncate = ({ lines = 1, children }: Props) => {
  const names = useNames();
  const text = useRef<HTMLDivElement>(null);
  const [isExpanded, setIsExpanded] = useState(false);
  const [isCut, setIsCut] = useState(false);

  // After every rendering: the text may have changed while its box has not.
  useLayoutEffect(() => {
    const element = text.current;
    // Unclamped text has nothing cut, so measuring it would lose the answer found before; isCut
    // rests until the text is folded again.
    if (!element || isExpanded) return;
    // The observer also reports once when it starts, which measures fresh text. One pixel is
    // allowed for rounding: 21 against 20 is whole, 22 is cut.
    const observer = new ResizeObserver(() => setIsCut(element.scrollHeight > element.clientHeight + 1));
    observer.observe(element);
    return () => observer.disconnect();
  });

  const toggle = (event: MouseEvent) => {
    event.preventDefault();
    setIsExpanded(!isExpanded);
  };

  return (
    <div className={styles.truncate}>
      <div
        ref={text}
        className={cx(styles.text, !isExpanded && styles.clamped)}
        style={{ WebkitLineClamp: isExpanded ? undefined : lines }}
      >
        {children}
      </div>
      {(isCut || isExpanded) && (
        <button
          type="button"
          className={styles.toggle}
          onClick={toggle}
          aria-expanded={isExpanded}
          aria-label={isExpanded ? names.collapse : names.expand}
        >
          <Icon icon={isExpanded ? 'ARROW_UP' : 'ARROW_DOWN'} size={14} color="var(--TYPE_DARK_GREY)" />
        </button>
      )}
    </div>
  );
};
