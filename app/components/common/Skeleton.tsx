/*
 * Draws placeholder shapes for content that is still loading. The circle is the rectangle with
 * equal sides and a radius as large as they are.
 */
import { cx } from '@orvel/components';
import type { CSSProperties } from 'react';
import styles from './Skeleton.module.css';

interface ShapeProps extends Pick<CSSProperties, 'width' | 'height' | 'background' | 'borderRadius'> {
  /**
   * An animated shape drops its inline `background`, which would take precedence over one set by a
   * class.
   */
  animate?: boolean;
}

/** Holds the place of something that loads. */
export const SkeletonRectangle = ({
  width = '80px',
  height = '20px',
  background,
  borderRadius = '4px',
  animate,
}: ShapeProps) => (
  <div
    className={cx(styles.shape, animate && styles.animated)}
    style={{ width, height, borderRadius, background: animate ? undefined : background }}
  />
);

export const SkeletonCircle = ({
  size = '24px',
  ...rest
}: Pick<ShapeProps, 'background' | 'animate'> & { size?: string }) => (
  <SkeletonRectangle {...rest} width={size} height={size} borderRadius={size} />
);
