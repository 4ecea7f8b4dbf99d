import { cx, Card as KitCard } from '@orvel/components';
import type { ComponentProps, ReactNode } from 'react';
import styles from './Card.module.css';

export interface CardProps extends Omit<ComponentProps<typeof KitCard>, 'title'> {
  title?: ReactNode;
  /** Shown only under a title. */
  description?: ReactNode;
  customHeader?: ReactNode;
}

/** A box of a page with its header. Further props go to the box. */
export const Card = ({ title, description, customHeader, largePadding, className, ...rest }: CardProps) => (
  <>
    {title && (
      <div className={styles.header}>
        <div className={styles.title}>{title}</div>
        {description && <div className={styles.description}>{description}</div>}
      </div>
    )}
    {customHeader}
    <KitCard
      {...rest}
      className={cx(
        largePadding && !rest.noPadding && styles.smallSides,
        largePadding && !rest.noPadding && !rest.noVerticalPadding && styles.smallEnds,
        className,
      )}
    />
  </>
);
