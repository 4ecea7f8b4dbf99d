import styles from './BundleLoader.module.css';
import { Image } from './Image.tsx';

/** Stands in while code loads. It appears late, so that a fast load shows no spinner. */
export const BundleLoader = () => (
  <div className={styles.loader} data-test="@orvel/bundle-loader">
    <Image image="SPINNER" width={64} height={64} />
  </div>
);
