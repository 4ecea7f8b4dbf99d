import { useEffect, useState } from 'react';
import styles from './Flag.module.css';

interface Props {
  country: string;
  size?: number;
  className?: string;
}

export const Flag = ({ country, size = 24, className }: Props) => {
  const [images, setImages] = useState<Record<string, string>>();

  // The list of flags is long and seldom needed, so it stays out of the main bundle.
  useEffect(() => {
    import('./flagImages.ts').then(({ flagImages }) => setImages(flagImages), console.warn);
  }, []);

  return (
    <span className={styles.flag}>
      <img
        src={images && (images[country.toLowerCase()] ?? images.unknown)}
        width={`${size}px`}
        height={`${size * 0.75}px`}
        alt={`flag-${country}`}
        className={className}
      />
    </span>
  );
};
