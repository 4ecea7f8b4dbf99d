/*
 * Draws a card with a title and, as far as they are given, a picture, a description and a row of
 * buttons. Callers describe the buttons as data, while imageComponent and actionComponent take
 * finished elements. The row is left out when there is neither an action nor an actionComponent.
 */
import { Button, type ButtonProps, H2 } from '@orvel/components';
import type { ReactNode } from 'react';
import type { ImageName } from '../../tables/IMAGES.ts';
import { Card } from '../common/Card.tsx';
import { Image } from '../common/Image.tsx';
import styles from './AccountExceptionLayout.module.css';

interface Props {
  image?: ImageName;
  /**
   * Shown below image if both are given; neither replaces the other.
   */
  imageComponent?: ReactNode;
  title: ReactNode;
  description?: ReactNode;
  /**
   * React keeps key for itself and doesn't pass it on as a prop, so it is split from the rest and
   * set separately. Keys have to differ within one list.
   */
  actions?: (ButtonProps & { key: string; 'data-test'?: string })[];
  actionComponent?: ReactNode;
}

/** Stands in for an account's page: why there is nothing to show, and what the user can do. */
export const AccountExceptionLayout = ({
  image,
  imageComponent,
  title,
  description,
  actions = [],
  actionComponent,
}: Props) => (
  <Card className={styles.card}>
    {image && <Image image={image} height={80} />}
    {imageComponent}
    <H2>{title}</H2>
    {description && <div className={styles.description}>{description}</div>}
    {(actions.length > 0 || actionComponent) && (
      <div className={styles.actions}>
        {actions.map(({ key, ...button }) => (
          <Button key={key} {...button} />
        ))}
        {actionComponent}
      </div>
    )}
  </Card>
);
