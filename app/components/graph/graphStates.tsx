/*
 * Stands in for a transactions graph while it loads or after it failed, and adds a note when some
 * accounts are left out. The skeleton is built from a fixed table of bar heights, and both
 * messages share one retry button that leads to the caller's `onRetry`.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useLoadingSkeleton } from '../../hooks/useLoadingSkeleton.ts';
import { SkeletonRectangle } from '../common/Skeleton.tsx';
import styles from './graphStates.module.css';

/** Of the bars for received and sent, in pixels. */
// biome-ignore format: a table
const HEIGHTS = [[60, 24], [110, 50], [80, 130], [190, 70], [140, 40], [220, 96]];

/**
 * The heights double as React keys. The first number of each pair must differ from that of the
 * other pairs, and the two numbers in a pair from each other, or React meets duplicate keys.
 */
export const SkeletonTransactionsGraph = (props: { 'data-test'?: string }) => {
  const { shouldAnimate } = useLoadingSkeleton();
  return (
    <div {...props} className={styles.skeleton}>
      {HEIGHTS.map((pair) => (
        <div key={pair[0]} className={styles.group}>
          <div className={styles.bars}>
            {pair.map((height) => (
              <SkeletonRectangle
                key={height}
                width={14}
                height={height}
                borderRadius="2px 2px 0 0"
                animate={shouldAnimate}
              />
            ))}
          </div>
          <SkeletonRectangle width={40} height={12} animate={shouldAnimate} />
        </div>
      ))}
    </div>
  );
};

/**
 * Calls `onClick` without the click event, so that a retry function with optional parameters can't
 * take the event for one of them.
 */
const Retry = ({ onClick }: { onClick(): void }) => (
  <Button variant="tertiary" icon="REFRESH" onClick={() => onClick()}>
    <Translation id="TR_RETRY" />
  </Button>
);

export const GraphFailure = ({ onRetry }: { onRetry(): void }) => (
  <div className={styles.failure}>
    <Translation id="TR_COULD_NOT_RETRIEVE_DATA" />
    <Retry onClick={onRetry} />
  </div>
);

/** Stands below a graph that lacks the history of some accounts. */
export const GraphOmission = ({ accountsCount, onRetry }: { accountsCount: number; onRetry(): void }) => (
  <div className={styles.omission}>
    <Translation id="TR_COULD_NOT_RETRIEVE_DATA_FOR" values={{ accountsCount }} />
    <Retry onClick={onRetry} />
  </div>
);
