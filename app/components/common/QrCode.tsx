import { cx } from '@orvel/components';
import { useMemo } from 'react';
import { encode } from 'uqr';
import styles from './QrCode.module.css';

/** Dark on white in every palette, as scanners expect it. 80 pixels wide, unless its class says otherwise. */
export const QrCode = ({ value, className }: { value: string; className?: string }) => {
  const { size, path } = useMemo(() => {
    const { size, data } = encode(value, { ecc: 'Q', border: 2 });
    const squares = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
    return { size, path: squares.join('') };
  }, [value]);
  return (
    <svg
      aria-hidden="true"
      viewBox={`0 0 ${size} ${size}`}
      className={cx(styles.code, className)}
      data-test="@qr-code"
    >
      <path d={path} />
    </svg>
  );
};
