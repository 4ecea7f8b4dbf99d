/*
 * Renders a pill with the device picture, a title and, where given, progress and a cancel button.
 * It holds no state: the caller moves activeStep forward, and the middle part switches from step
 * marks to the success text once that number passes steps.
 */
import type { ReactNode } from 'react';
import { DeviceImage } from '../pictures/DeviceImage.tsx';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { useNames } from '../theme/NamesContext.ts';
import styles from './ConfirmOnDevice.module.css';

interface Props {
  title: ReactNode;
  steps?: number;
  /** Counted from 1; 0 shows no steps. */
  activeStep?: number;
  /** In place of the steps, once they are done. */
  successText?: ReactNode;
  /**
   * The cancel button is rendered only when this is given, and it is called without the click
   * event.
   */
  onCancel?: () => void;
  brenikModel?: number;
  animated?: boolean;
  /**
   * Has an effect only together with animated.
   */
  animation?: 'SLIDE_UP' | 'SLIDE_DOWN';
}

/** The pill that asks the user to act on the device. */
export const ConfirmOnDevice = ({
  title,
  steps,
  activeStep = 0,
  successText,
  onCancel,
  brenikModel,
  animated,
  animation = 'SLIDE_UP',
}: Props) => {
  const names = useNames();
  // Both steps and a positive activeStep are needed. With steps 3, activeStep 2 marks indexes 0
  // and 1 as done, 3 marks all three, and 4 hides the marks and shows successText, or nothing if
  // there is none.
  const isStepping = steps !== undefined && activeStep > 0;
  return (
    <div className={cx(styles.pill, animated && styles[animation])}>
      <div className={styles.device}>
        <DeviceImage brenikModel={brenikModel} height="34px" />
      </div>
      <div className={styles.middle}>
        <div className={styles.title}>{title}</div>
        {isStepping && activeStep > steps && successText && (
          <div className={styles.success}>{successText}</div>
        )}
        {isStepping && activeStep <= steps && (
          <div className={styles.steps}>
            {Array.from({ length: steps }, (_, step) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a step is its number
              <span key={step} className={cx(styles.step, step < activeStep && styles.done)} />
            ))}
          </div>
        )}
      </div>
      <div className={styles.end}>
        {onCancel && (
          <button
            type="button"
            className={styles.cancel}
            aria-label={names.cancel}
            onClick={() => onCancel()}
          >
            <Icon icon="CROSS" size={23} />
          </button>
        )}
      </div>
    </div>
  );
};
