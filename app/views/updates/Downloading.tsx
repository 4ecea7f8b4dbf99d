/*
 * Shows how far a download has come, and then that its signature is being verified. Both phases
 * come from the same progress value in the store, and cancelling the dialog calls only hideWindow.
 */
import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import { useSelector } from '../../hooks/useSelector.ts';
import styles from './Downloading.module.css';
import type { UpdateModalProps } from './UpdateModal.tsx';

const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

/**
 * Takes the largest unit that fits: 1536 reaches 1024 but not 1024², so step is 1 and the text
 * "1.5 KB". For 0 or a missing count no unit fits, and the -1 is raised to 0, which gives "0.0 B".
 */
const formatBytes = (count = 0) => {
  const step = Math.max(
    UNITS.findLastIndex((_, step) => count >= 1024 ** step),
    0,
  );
  return `${(count / 1024 ** step).toFixed(1)} ${UNITS[step]}`;
};

export const Downloading = ({ hideWindow }: UpdateModalProps) => {
  const progress = useSelector(({ desktopUpdate }) => desktopUpdate.progress);
  const isVerifying = !!progress && 'verifying' in progress;
  const sizes = isVerifying ? undefined : progress;
  return (
    <AppModal
      size="small"
      heading={<Translation id="TR_UPDATE_MODAL_DOWNLOADING_UPDATE" />}
      cancelable
      onCancel={hideWindow}
      totalProgressBarSteps={100}
      currentProgressBarStep={isVerifying ? 100 : (sizes?.percent ?? 0)}
    >
      <div className={styles.status}>
        {isVerifying ? (
          <span className={styles.verifying}>
            <Translation id="TR_VERIFYING_SIGNATURE" />
          </span>
        ) : (
          <>
            <Translation id="TR_DOWNLOADING" />
            <span className={styles.sizes}>
              <span className={styles.received}>{formatBytes(sizes?.transferred)}</span> /{' '}
              {formatBytes(sizes?.total)}
            </span>
          </>
        )}
      </div>
    </AppModal>
  );
};
