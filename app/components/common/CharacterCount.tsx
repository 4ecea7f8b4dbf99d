import styles from './CharacterCount.module.css';

/** Stands in the lower right corner of its positioned container. */
export const CharacterCount = ({ current, max }: { current: number; max: number }) => (
  <div className={styles.count}>{`${current} / ${max}`}</div>
);
