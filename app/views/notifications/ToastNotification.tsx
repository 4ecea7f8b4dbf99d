/*
 * Draws one notification as a toast with its icon, message, optional action and cross. Closing
 * goes through the store by the entry's id, while a timed close is left to the component around
 * it. The variant sets the colour of the border and, for an error, the alert role, which screen
 * readers announce at once.
 */
import { Button, Icon } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { closeNotification } from '../../actions/notifications/notificationActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { getNotificationColor } from '../../utils/notification/notificationVariants.ts';
import { NotificationIcon, type NotificationViewProps } from './NotificationView.tsx';
import styles from './ToastNotification.module.css';

export const ToastNotification = ({
  notification: { id, type },
  variant,
  icon,
  message,
  action,
  cancelable = true,
  onCancel,
}: NotificationViewProps) => {
  const actions = useActions({ closeNotification });
  const { translationString } = useTranslation();
  // Without an action this is false and the button undefined, so neither of the two places below
  // draws one.
  const isBelow = action?.position === 'bottom';
  // Made once and put in one place: under the message at full width, or beside it.
  const button = action && (
    <Button variant={action.variant ?? 'tertiary'} fullWidth={isBelow} onClick={() => action.onClick()}>
      <Translation id={action.label} />
    </Button>
  );
  return (
    <div
      className={styles.toast}
      style={{ borderLeftColor: getNotificationColor(variant) }}
      role={variant === 'error' ? 'alert' : undefined}
      data-test={`@toast/${type}`}
    >
      <NotificationIcon variant={variant} icon={icon} />
      <div className={styles.message}>
        <Translation {...message} />
        {isBelow && button}
      </div>
      {!isBelow && button}
      {cancelable && (
        <Icon
          icon="CROSS"
          size={16}
          hoverColor="var(--TYPE_DARK_GREY)"
          aria-label={translationString('TR_CLOSE')}
          onClick={() => {
            // The entry is closed first, then the owner is told. The action's button does neither
            // by itself.
            actions.closeNotification(id);
            onCancel?.();
          }}
        />
      )}
    </div>
  );
};
