import { type ReactNode, useEffect, useRef, useState } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './Fade.module.css';

interface Props {
  /** The share of the block that has to be in view. */
  threshold?: number;
  /** In seconds. */
  duration?: number;
  /** "IN" stays once it was seen; "OUT" is there at once and fades only when it leaves. */
  direction?: 'IN-OUT' | 'IN' | 'OUT';
  children?: ReactNode;
}

export const Fade = ({ threshold = 0.5, duration = 1, direction = 'IN-OUT', children }: Props) => {
  const block = useRef<HTMLDivElement>(null);
  const [isVisible, setIsVisible] = useState(false);

  useEffect(() => {
    if (!block.current) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (entry && entry.intersectionRatio >= threshold) setIsVisible(true);
        else if (direction !== 'IN') setIsVisible(false);
      },
      { threshold },
    );
    observer.observe(block.current);
    return () => observer.disconnect();
  }, [threshold, direction]);

  return (
    <div
      ref={block}
      className={cx(styles.fade, isVisible && 'visible')}
      style={{ transitionDuration: direction === 'OUT' && isVisible ? '0s' : `${duration}s` }}
    >
      {children}
    </div>
  );
};
