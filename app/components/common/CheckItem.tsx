/*
 * Builds a checkbox whose label is a title, with an optional small description and link below it.
 * It keeps no state: the remaining props go on to the kit's `Checkbox`.
 */
import { Checkbox, P } from '@orvel/components';
import type { ComponentProps, ReactNode } from 'react';
import styles from './CheckItem.module.css';

interface Props extends Omit<ComponentProps<typeof Checkbox>, 'title' | 'children'> {
  title: ReactNode;
  description?: ReactNode;
  link?: ReactNode;
}

export const CheckItem = ({ title, description, link, ...rest }: Props) => (
  <Checkbox {...rest}>
    <div className={styles.texts}>
      <div className={styles.title}>{title}</div>
      {description && <P size="tiny">{description}</P>}
      {link}
    </div>
  </Checkbox>
);
