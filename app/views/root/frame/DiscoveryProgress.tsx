/*
 * Draws the progress of a running discovery as a bar, and nothing otherwise. One number serves
 * both as the value for assistive technology and as the width in percent, so 40 fills two fifths
 * of the track.
 */
import { useTranslation } from '@orvel/content';
import { useDiscovery } from '../../../hooks/useDiscovery.ts';
import styles from './DiscoveryProgress.module.css';

/** A line along the window's top while accounts are being found. */
export const DiscoveryProgress = () => {
  const { isDiscoveryRunning, calculateProgress } = useDiscovery();
  const { translationString } = useTranslation();
  if (!isDiscoveryRunning) return null;
  const progress = calculateProgress();
  return (
    <div
      role="progressbar"
      aria-label={translationString('TR_COIN_DISCOVERY_IN_PROGRESS')}
      aria-valuenow={progress}
      className={styles.track}
      data-test="@wallet/discovery-progress-bar"
    >
      <div className={styles.fill} style={{ width: `${progress}%` }} />
    </div>
  );
};
