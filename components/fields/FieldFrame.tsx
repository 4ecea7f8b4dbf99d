import type { ReactNode } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './FieldFrame.module.css';

/** What every text field has around it. */
export interface FieldFrameProps {
  label?: ReactNode;
  /** After the label, while the pointer or the focus is in the field. */
  labelAddon?: ReactNode;
  labelRight?: ReactNode;
  /** Usually what is wrong with the value. */
  bottomText?: ReactNode;
  noTopLabel?: boolean;
  noError?: boolean;
}

interface LabelRowProps extends FieldFrameProps {
  fieldId: string;
  labelAddonIsVisible?: boolean;
}

export const LabelRow = ({
  fieldId,
  label,
  labelAddon,
  labelAddonIsVisible,
  labelRight,
  noTopLabel,
}: LabelRowProps) =>
  !noTopLabel && (
    <div className={styles.labelRow}>
      <label className={styles.label} htmlFor={fieldId}>
        {label}
      </label>
      <div className={styles.right}>
        <div className={cx(styles.addon, labelAddonIsVisible && styles.visible)}>{labelAddon}</div>
        {labelRight && <div className={styles.labelRight}>{labelRight}</div>}
      </div>
    </div>
  );

interface BottomTextProps extends FieldFrameProps {
  id: string;
  isRight?: boolean;
}

export const BottomText = ({ id, bottomText, noError, isRight }: BottomTextProps) =>
  !noError && (
    <div id={id} className={cx(styles.bottomText, isRight && styles.atRight)}>
      {bottomText}
    </div>
  );
