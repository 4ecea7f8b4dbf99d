/*
 * Lays out a page section with an optional header row for heading and actions above its children.
 * Other section attributes pass through to the element.
 */
import { cx, H3 } from '@orvel/components';
import type { ComponentProps, ReactNode } from 'react';
import styles from './Section.module.css';

interface Props extends ComponentProps<'section'> {
  /**
   * The header row is left out when this and `actions` are both falsy.
   */
  heading?: ReactNode;
  /** Its heading is the page's first. */
  isMain?: boolean;
  actions?: ReactNode;
}

export const Section = ({ heading, isMain, actions, className, children, ...rest }: Props) => (
  <section {...rest} className={cx(styles.section, className)}>
    {(heading || actions) && (
      <div className={styles.header}>
        {heading && <H3 aria-level={isMain ? 1 : 2}>{heading}</H3>}
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
    )}
    {children}
  </section>
);
