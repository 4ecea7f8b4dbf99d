/*
 * Shows a percentage that follows the reported progress and, given a duration, also climbs by a
 * timer. Both feed one state value that only rises.
 */
import { Icon } from '@orvel/components';
import { type ReactNode, useEffect, useId, useState } from 'react';
import styles from './FirmwareProgressBar.module.css';

interface Props {
  label?: ReactNode;
  /** In percent. */
  current: number;
  /** In seconds. The device is silent while it writes an image, so the bar moves on by itself. */
  fakeProgressDuration?: number;
  fakeProgressBarrier?: number;
}

export const FirmwareProgressBar = ({
  label,
  current,
  fakeProgressDuration,
  fakeProgressBarrier = 90,
}: Props) => {
  const labelId = useId();
  const [shown, setShown] = useState(0);
  // Set during rendering, so React renders again before painting. A report below the shown value
  // changes nothing.
  if (current > shown) setShown(current);

  useEffect(() => {
    if (!fakeProgressDuration) return;
    // Floored to whole percents: with 40 seconds, 0 becomes 2 and then 4. The barrier is checked
    // before adding, so with 25 seconds 88 still becomes 92, and stays there.
    const advance = (value: number) =>
      value < fakeProgressBarrier ? Math.floor(value + 100 / fakeProgressDuration) : value;
    const timer = setInterval(() => setShown(advance), 1000);
    return () => clearInterval(timer);
  }, [fakeProgressDuration, fakeProgressBarrier]);

  return (
    <div className={styles.progress}>
      <span id={labelId}>{label}</span>
      {current < 100 ? `${shown} %` : <Icon icon="CHECK" size={20} color="var(--TEXT_GREEN)" />}
      <div role="progressbar" aria-labelledby={labelId} aria-valuenow={shown} className={styles.track}>
        <div className={styles.fill} style={{ width: `${shown}%` }} />
      </div>
    </div>
  );
};
