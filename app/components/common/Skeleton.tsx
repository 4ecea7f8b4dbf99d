import { cx } from '@orvel/components';
import type { CSSProperties, ReactNode } from 'react';
import styles from './Skeleton.module.css';

interface StackProps {
  alignItems?: CSSProperties['alignItems'];
  col?: boolean;
  /** Takes the free space. */
  grow?: boolean;
  margin?: string;
  childMargin?: string;
  className?: string;
  children?: ReactNode;
}

export const Stack = ({ alignItems, col, grow, margin, childMargin, className, children }: StackProps) => (
  <div
    className={cx(
      styles.stack,
      col && styles.col,
      grow && styles.grow,
      childMargin && styles.spaced,
      className,
    )}
    style={{ alignItems, margin, '--childMargin': childMargin } as CSSProperties}
  >
    {children}
  </div>
);

export const Spread = ({ spaceAround, className, ...rest }: StackProps & { spaceAround?: boolean }) => (
  <Stack {...rest} className={cx(spaceAround ? styles.around : styles.between, className)} />
);

interface ShapeProps extends Pick<CSSProperties, 'width' | 'height' | 'background' | 'borderRadius'> {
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
