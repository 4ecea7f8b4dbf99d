/*
 * Lays out an offer that has been taken: a card with the current step's content, next to a summary
 * of the trade. SelectedOffer takes the trade and account from the offers object and draws the
 * list of steps only when it is given one. Field, Lines and StepFooter are the building blocks
 * with which the steps fill that card.
 */
import { Card, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactElement, ReactNode } from 'react';
import { QuestionTooltip } from '../../../components/common/QuestionTooltip.tsx';
import { WithSummary } from '../frame/FlowLayout.tsx';
import { type Receiver, TradeSummary } from '../frame/TradeSummary.tsx';
import styles from './steps.module.css';
import type { Offers } from './useOffers.ts';

interface Props {
  offers: Offers;
  /**
   * The ids also serve as React keys, so they must differ from one another. Without them the card
   * has no step list.
   */
  steps?: MessageId[];
  /**
   * Marks the entry with the same id as the current step; an id that isn't in steps marks none.
   */
  step?: MessageId;
  receiver?: Receiver;
  children: ReactNode;
}

/** The steps of the offer that was taken, beside its summary. */
export const SelectedOffer = ({
  offers: { type, account, selectedQuote = {} },
  steps,
  step,
  receiver,
  children,
}: Props) => (
  <WithSummary
    summary={<TradeSummary type={type} trade={selectedQuote} account={account} receiver={receiver} />}
  >
    <Card noPadding>
      {steps && (
        <ol className={styles.steps}>
          {steps.map((id, index) => (
            <li key={id} aria-current={id === step ? 'step' : undefined}>
              {index > 0 && <Icon icon="ARROW_RIGHT" size={16} />}
              <Translation id={id} />
            </li>
          ))}
        </ol>
      )}
      <div className={styles.body}>{children}</div>
    </Card>
  </WithSummary>
);

interface FieldProps {
  /**
   * A string is taken as a message id and translated here. An element is inserted as it is, which
   * lets a caller give the message values such as a provider's name.
   */
  label: MessageId | ReactElement;
  tooltip?: MessageId | ReactElement;
  /** A button at the label's right. */
  action?: ReactNode;
  children: ReactNode;
}

export const Field = ({ label, tooltip, action, children }: FieldProps) => (
  <div className={styles.field}>
    <div className={styles.label}>
      {typeof label === 'string' ? <Translation id={label} /> : label}
      {tooltip && <QuestionTooltip tooltip={tooltip} />}
      {action}
    </div>
    {children}
  </div>
);

/** A name above a smaller line about it. */
export const Lines = ({ title, children }: { title: ReactNode; children?: ReactNode }) => (
  <span className={styles.lines}>
    <span>{title}</span>
    {children && <span className={styles.detail}>{children}</span>}
  </span>
);

export const StepFooter = ({ children }: { children: ReactNode }) => (
  <div className={styles.footer}>{children}</div>
);
