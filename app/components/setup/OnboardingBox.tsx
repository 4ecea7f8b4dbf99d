/*
 * Draws a section with an optional image, an optional header and then the children. Props it
 * doesn't use itself go to the section element.
 */
import { cx } from '@orvel/components';
import type { ComponentProps, ReactNode } from 'react';
import type { ImageName } from '../../tables/IMAGES.ts';
import { Image } from '../common/Image.tsx';
import styles from './OnboardingBox.module.css';

export interface OnboardingBoxProps extends ComponentProps<'section'> {
  heading?: ReactNode;
  description?: ReactNode;
  image?: ImageName;
  /**
   * Large when left out. Only `small` adds a class, and it combines with the nested and the raised
   * look alike.
   */
  variant?: 'large' | 'small';
  /** Within a dialog, which is its frame. */
  nested?: boolean;
}

/**
 * The header is left out when both heading and description are missing, so that no empty element
 * takes up room.
 */
export const OnboardingBox = ({
  heading,
  description,
  image,
  variant = 'large',
  nested,
  className,
  children,
  ...rest
}: OnboardingBoxProps) => (
  <section
    {...rest}
    className={cx(
      styles.box,
      nested ? styles.nested : styles.raised,
      variant === 'small' && styles.small,
      className,
    )}
  >
    {image && <Image image={image} width={100} height={100} className={styles.emblem} />}
    {(heading || description) && (
      <header className={styles.header}>
        {heading && <h2 className={styles.heading}>{heading}</h2>}
        {description && <div className={styles.description}>{description}</div>}
      </header>
    )}
    {children}
  </section>
);
