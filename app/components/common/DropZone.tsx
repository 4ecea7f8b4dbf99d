/*
 * Offers a file choice through an input and a button, both driven by the props that `useDropZone`
 * returns. The button shows the file's name in place of the prompt once there is one, and any
 * error with the alert role.
 */
import { cx, Icon, type IconName } from '@orvel/components';
import { Translation } from '@orvel/content';
import styles from './DropZone.module.css';
import { type DropZoneOptions, useDropZone } from './useDropZone.ts';

interface Props extends DropZoneOptions {
  icon?: IconName;
  className?: string;
}

export const DropZone = ({ icon = 'BINARY', className, ...options }: Props) => {
  // The wrapper props are spread after `type` but before `className` and `data-test`, so they can
  // replace the first but not the other two.
  const { error, filename, isDragging, getWrapperProps, getInputProps } = useDropZone(options);
  return (
    <>
      <input {...getInputProps()} data-test="@dropzone/input" />
      <button
        type="button"
        {...getWrapperProps()}
        className={cx(styles.zone, isDragging && styles.dragging, className)}
        data-test="@dropzone"
      >
        <span className={styles.row}>
          <Icon icon={icon} />
          {filename ?? <Translation id="TR_DROPZONE" />}
        </span>
        {error && (
          <span role="alert" className={styles.error}>
            <Translation {...error} />
          </span>
        )}
      </button>
    </>
  );
};
