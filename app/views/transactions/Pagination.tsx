/*
 * Draws the navigation under a list of pages and reports a chosen page through `onPageSelected`;
 * it keeps no page number of its own. With a page count it offers jumps to both ends, single steps
 * and a box of numbers. Without one it falls back to two steps with words. Steps that lead nowhere
 * are hidden rather than left out, so the others don't move.
 */
import { cx } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { memo, type ReactNode, useEffect, useRef } from 'react';
import styles from './Pagination.module.css';

interface Props {
  currentPage: number;
  /** Without it there are no numbers, only "newer" and "older". */
  totalPages?: number;
  isOnLastPage: boolean;
  onPageSelected(page: number): void;
}

interface PageButtonProps {
  page: number;
  onSelect(page: number): void;
  isCurrent?: boolean;
  /** Keeps its place. */
  isHidden?: boolean;
  label?: string;
  children?: ReactNode;
}

/**
 * Memoised, so a change of page redraws just the two numbers whose `isCurrent` differs, as long as
 * `onSelect` is still the same function.
 */
const PageButton = memo(
  ({ page, onSelect, isCurrent, isHidden, label, children = page }: PageButtonProps) => (
    <button
      type="button"
      className={cx(styles.page, isHidden && styles.hidden)}
      aria-current={isCurrent && 'page'}
      aria-label={label}
      onClick={() => onSelect(page)}
    >
      {children}
    </button>
  ),
);

const PageNumbers = ({ currentPage, totalPages = 0, onPageSelected }: Props) => {
  const box = useRef<HTMLDivElement>(null);
  // Only the numbers scroll: `scrollIntoView` would take the whole page along.
  useEffect(() => {
    // Children count from 0 and pages from 1, so page 3 is child 2. A page outside the range finds
    // no button and nothing scrolls.
    const button = box.current?.children[currentPage - 1] as HTMLElement | undefined;
    // Stops one button's height above the current number, to keep what comes before it in sight.
    if (button) box.current?.scrollTo(0, button.offsetTop - button.offsetHeight);
  }, [currentPage]);

  return (
    <div ref={box} className={styles.numbers}>
      {Array.from({ length: totalPages }, (_, index) => index + 1).map((page) => (
        <PageButton key={page} page={page} isCurrent={page === currentPage} onSelect={onPageSelected} />
      ))}
    </div>
  );
};

/** Nothing while there is only one page. */
export const Pagination = memo((props: Props) => {
  const { currentPage, totalPages, isOnLastPage, onPageSelected } = props;
  const { translationString } = useTranslation();
  if (currentPage === 1 && isOnLastPage) return null;

  // On page 1 the step back would ask for page 0, which is why it is hidden there.
  const back = { onSelect: onPageSelected, isHidden: currentPage === 1 };
  const on = { onSelect: onPageSelected, isHidden: isOnLastPage };
  // A count of 0 is treated like a missing one.
  if (!totalPages) {
    return (
      <nav
        aria-label={translationString('TR_NAV_TRANSACTIONS')}
        className={styles.pagination}
        data-test="@transactions/pagination"
      >
        <PageButton {...back} page={currentPage - 1}>
          ‹ <Translation id="TR_PAGINATION_NEWER" />
        </PageButton>
        <PageButton {...on} page={currentPage + 1}>
          <Translation id="TR_PAGINATION_OLDER" /> ›
        </PageButton>
      </nav>
    );
  }

  return (
    <nav
      aria-label={translationString('TR_NAV_TRANSACTIONS')}
      className={styles.pagination}
      data-test="@transactions/pagination"
    >
      <PageButton {...back} page={1}>
        «
      </PageButton>
      <PageButton {...back} page={currentPage - 1} label={translationString('TR_PAGINATION_NEWER')}>
        ‹
      </PageButton>
      <PageNumbers {...props} />
      <PageButton {...on} page={currentPage + 1} label={translationString('TR_PAGINATION_OLDER')}>
        ›
      </PageButton>
      <PageButton {...on} page={totalPages}>
        »
      </PageButton>
    </nav>
  );
});
