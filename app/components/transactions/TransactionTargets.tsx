/*
 * Renders up to three lists: targets, token transfers and the fee. The first two are cut at one
 * shared limit, which the button below raises step by step and finally resets. Failed transactions
 * show no targets, and received ones no fee.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { type MouseEvent, useState } from 'react';
import { hasSingleRow } from '../../utils/transaction/txHeading.ts';
import styles from './TransactionTargets.module.css';
import { FeeRow, type TargetContext, TargetRow, TokenTransferRow } from './targetRows.tsx';

/**
 * The length at the start and after collapsing. Lists no longer than this get no button.
 */
const PREVIEW_COUNT = 3;
const MORE_COUNT = 20;

/** A transaction's outputs, token transfers and fee. Long lists are shown bit by bit. */
export const TransactionTargets = (context: TargetContext) => {
  const { transaction } = context;
  const { type, targets, tokens, fee } = transaction;
  const [limit, setLimit] = useState(PREVIEW_COUNT);
  // Token transfers, when there are any, are what the button counts; otherwise it counts the
  // targets.
  const count = tokens.length || targets.length;
  // Zero or less once everything counted is shown. With 30 entries the limit of 3 leaves 27, 23
  // leaves 7, and 43 gives -13, so the button then offers to show less.
  const remaining = count - limit;
  // The amount of a single row already stands beside the heading in `TransactionItem`.
  const hasAmounts = !hasSingleRow(transaction);

  const toggle = (event: MouseEvent) => {
    // The row may lie within a link.
    event.preventDefault();
    // Also keeps the click from handlers on the elements around the list.
    event.stopPropagation();
    // The limit may run past the end of the list, which `slice` allows.
    setLimit(remaining > 0 ? limit + MORE_COUNT : PREVIEW_COUNT);
  };

  return (
    <div className={styles.targets}>
      {type !== 'failed' && targets.length > 0 && (
        <ul className={styles.timeline}>
          {targets.slice(0, limit).map((target) => (
            <TargetRow key={target.n} target={target} hasAmount={hasAmounts} {...context} />
          ))}
        </ul>
      )}
      {tokens.length > 0 && (
        <ul className={styles.timeline}>
          {tokens.slice(0, limit).map((transfer, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: transfers have no id, and their order is fixed
            <TokenTransferRow key={index} transfer={transfer} hasAmount={hasAmounts} {...context} />
          ))}
        </ul>
      )}
      {type !== 'recv' && fee !== '0' && (
        <ul className={styles.timeline}>
          <FeeRow transaction={transaction} />
        </ul>
      )}
      {count > PREVIEW_COUNT && (
        <Button
          variant="tertiary"
          icon={remaining > 0 ? 'ARROW_DOWN' : 'ARROW_UP'}
          alignIcon="right"
          className={styles.more}
          onClick={toggle}
        >
          {remaining > 0 ? (
            <Translation id="TR_SHOW_MORE_ADDRESSES" values={{ count: remaining }} />
          ) : (
            <Translation id="TR_SHOW_LESS" />
          )}
        </Button>
      )}
    </div>
  );
};
