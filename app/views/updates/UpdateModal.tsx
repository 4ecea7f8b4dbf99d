/*
 * Gives the updater's dialogs a common layout: picture, title, description, optional extra content
 * and a row of buttons. It holds no state, so the callers decide what each answer does.
 */
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { AppModal } from '../../components/common/AppModal.tsx';
import styles from './UpdateModal.module.css';

/**
 * What a dialog gets from the component that shows it. Props below is what the dialog in turn
 * passes to the layout.
 */
export interface UpdateModalProps {
  hideWindow(): void;
}

interface Props {
  heading?: MessageId;
  picture?: ReactNode;
  title: MessageId;
  description: MessageId;
  /** Without it, only the buttons lead out. */
  onCancel?(): void;
  buttons: ReactNode;
  children?: ReactNode;
}

/** A question of the updater with its answers. */
export const UpdateModal = ({ heading, picture, title, description, onCancel, buttons, children }: Props) => (
  <AppModal
    size="small"
    heading={heading && <Translation id={heading} />}
    cancelable={!!onCancel}
    onCancel={onCancel}
  >
    <div className={styles.body}>
      {picture}
      <h2 className={styles.title}>
        <Translation id={title} />
      </h2>
      <p className={styles.description}>
        <Translation id={description} />
      </p>
      {children}
      <div className={styles.buttons}>{buttons}</div>
    </div>
  </AppModal>
);
