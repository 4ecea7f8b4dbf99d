/*
 * Fills the place of the rows when a search finds nothing, with one of ten numbered tips drawn at
 * random.
 */
import { type MessageId, Translation } from '@orvel/content';
import { useState } from 'react';
import { Card } from '../../components/common/Card.tsx';
import styles from './NoSearchResults.module.css';

const TIPS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10] as const;

const drawTip = (): MessageId =>
  `TR_TRANSACTIONS_SEARCH_TIP_${TIPS[Math.floor(Math.random() * TIPS.length)]!}`;

/** Says that nothing matched, with a tip on what the search can do. */
export const NoSearchResults = () => {
  // React calls the passed function on mount, so the tip stays the same while the card renders
  // again.
  const [tip] = useState(drawTip);
  return (
    <Card className={styles.card} role="status">
      <Translation id="TR_NO_SEARCH_RESULTS" />
      <div className={styles.tip}>
        <Translation id={tip} values={{ strong: (text) => <strong>{text}</strong> }} />
      </div>
    </Card>
  );
};
