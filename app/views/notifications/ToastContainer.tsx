import { useTranslation } from '@orvel/content';
import { useEffect, useState, useSyncExternalStore } from 'react';
import type { ShownToast, ToastList } from '../../services/createToastHost.ts';
import { renderNotification } from './renderNotification.tsx';
import styles from './ToastContainer.module.css';
import { ToastNotification } from './ToastNotification.tsx';

/** A toast doesn't close by itself under the pointer or with the focus in it. */
const Toast = ({ entry, autoClose, onClose }: ShownToast) => {
  const [isHeld, setIsHeld] = useState(false);
  useEffect(() => {
    if (autoClose === false || isHeld) return;
    const timer = setTimeout(onClose, autoClose);
    return () => clearTimeout(timer);
  }, [autoClose, isHeld, onClose]);
  const hold = () => setIsHeld(true);
  const release = () => setIsHeld(false);
  return (
    <li
      className={styles.toast}
      onPointerEnter={hold}
      onPointerLeave={release}
      onFocus={hold}
      onBlur={release}
    >
      {renderNotification(entry, ToastNotification)}
    </li>
  );
};

/** Always in the page, as a screen reader announces only what is added to a region that it knows. */
export const ToastContainer = ({ host }: { host: ToastList }) => {
  const toasts = useSyncExternalStore(host.subscribe, host.getToasts);
  const { translationString } = useTranslation();
  return (
    <section aria-live="polite" aria-label={translationString('NOTIFICATIONS_TITLE')}>
      <ol className={styles.toasts}>
        {toasts.map((toast) => (
          <Toast key={toast.toastId} {...toast} />
        ))}
      </ol>
    </section>
  );
};
