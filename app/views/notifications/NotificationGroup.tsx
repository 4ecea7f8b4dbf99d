/*
 * Draws notifications as two lists, or a hint when there is nothing to list. NotificationGroup
 * filters and splits the entries, and NotificationList puts a heading above each part. For each
 * entry renderNotification is given NotificationItem as the component to draw it with.
 */
import { Button, cx, Icon } from '@orvel/components';
import { FormattedDateWithBullet, Translation, useTranslation } from '@orvel/content';
import type { ReactNode } from 'react';
import { useLayoutSize } from '../../hooks/useLayoutSize.ts';
import type { NotificationEntry } from '../../state/NotificationEntry.ts';
import styles from './NotificationGroup.module.css';
import { NotificationIcon, type NotificationViewProps } from './NotificationView.tsx';
import { renderNotification } from './renderNotification.tsx';

/**
 * The id serves as the entry's date as well. Entries already seen get a style of their own.
 */
const NotificationItem = ({
  notification: { id, seen },
  variant,
  icon,
  message,
  action,
}: NotificationViewProps) => {
  const { isMobileLayout } = useLayoutSize();
  // A hook can't be called conditionally, so the label is asked for even when there is no action.
  // It serves as the button's text or, in the mobile layout, as the name of the arrow.
  const label = useTranslation().translationString(action?.label);
  return (
    <li className={cx(styles.item, seen && styles.seen)}>
      <NotificationIcon variant={variant} icon={icon} />
      <div className={styles.message}>
        <Translation {...message} />
        <FormattedDateWithBullet value={id} className={styles.date} />
      </div>
      {action &&
        (isMobileLayout ? (
          <Icon icon="ARROW_RIGHT" size={18} aria-label={label} onClick={() => action.onClick()} />
        ) : (
          <Button variant="tertiary" onClick={() => action.onClick()}>
            {label}
          </Button>
        ))}
    </li>
  );
};

interface Props {
  notifications: NotificationEntry[];
}

/**
 * An empty list drops its heading too. The comparison yields false, which React doesn't draw,
 * whereas a bare length would show up as 0.
 */
const NotificationList = ({ notifications, heading }: Props & { heading: ReactNode }) =>
  notifications.length > 0 && (
    <>
      <h4 className={styles.heading}>{heading}</h4>
      <ul className={styles.list}>
        {notifications.map((entry) => renderNotification(entry, NotificationItem))}
      </ul>
    </>
  );

/** The unread entries, then the others. A payment link is a question and no news, so it is left out. */
export const NotificationGroup = ({ notifications }: Props) => {
  // Filtered before the count and the test for emptiness: a single unread payment link gives the
  // empty hint, not a heading that counts 1.
  const listed = notifications.filter(({ type }) => type !== 'coin-scheme-protocol');
  const unseen = listed.filter(({ seen }) => !seen);
  if (!listed.length) {
    return (
      <div className={styles.empty}>
        <Icon icon="NOTIFICATION" size={32} />
        <strong>
          <Translation id="NOTIFICATIONS_EMPTY_TITLE" />
        </strong>
        <Translation id="NOTIFICATIONS_EMPTY_DESC" />
      </div>
    );
  }
  return (
    <>
      <NotificationList
        heading={<Translation id="NOTIFICATIONS_UNSEEN_TITLE" values={{ count: unseen.length }} />}
        notifications={unseen}
      />
      <NotificationList
        heading={<Translation id="NOTIFICATIONS_SEEN_TITLE" />}
        notifications={listed.filter(({ seen }) => seen)}
      />
    </>
  );
};
