import { ConfirmOnDevice, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { Backdrop } from '../common/Backdrop.tsx';
import { OnboardingBox, type OnboardingBoxProps } from './OnboardingBox.tsx';
import styles from './OnboardingStepBox.module.css';

export interface OnboardingStepBoxProps extends OnboardingBoxProps {
  innerActions?: ReactNode;
  outerActions?: ReactNode;
  /** The model of the device that waits for the user. */
  confirmOnDevice?: 1 | 2 | false;
  /** No room is kept above the box for the request to confirm; none is within a dialog. */
  disableConfirmWrapper?: boolean;
}

/** The frame of every step of the onboarding and of a firmware update. */
export const OnboardingStepBox = ({
  innerActions,
  outerActions,
  confirmOnDevice,
  nested,
  disableConfirmWrapper = nested,
  children,
  ...rest
}: OnboardingStepBoxProps) => (
  <div className={cx(styles.step, nested && styles.nested)}>
    {!disableConfirmWrapper && (
      <>
        <Backdrop show={!!confirmOnDevice} animated zIndex={0} />
        <div role="status" className={styles.confirm}>
          {confirmOnDevice && (
            <ConfirmOnDevice
              title={<Translation id="TR_CONFIRM_ON_BRENIK" />}
              brenikModel={confirmOnDevice}
              animated
            />
          )}
        </div>
      </>
    )}
    <OnboardingBox {...rest} nested={nested}>
      {children}
      {innerActions && <div className={styles.actions}>{innerActions}</div>}
    </OnboardingBox>
    {outerActions && <div className={cx(styles.actions, styles.outer)}>{outerActions}</div>}
  </div>
);
