import { cx } from '@orvel/components';
import type { ReactNode } from 'react';
import styles from './NumberedSteps.module.css';

interface NumberedStep {
  title: ReactNode;
  content?: ReactNode;
  /** It isn't this step's turn. */
  isResting?: boolean;
}

/** Instructions in their order, each behind its number. */
export const NumberedSteps = ({ steps }: { steps: NumberedStep[] }) => (
  <ol className={styles.steps}>
    {steps.map(({ title, content, isResting }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a step is its number
      <li key={index} className={cx(styles.step, isResting && styles.resting)}>
        <span className={styles.order} aria-hidden>
          {index + 1}
        </span>
        <div className={styles.title}>{title}</div>
        {content && <div className={styles.content}>{content}</div>}
      </li>
    ))}
  </ol>
);
