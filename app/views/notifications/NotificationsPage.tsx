/*
 * Shows the notifications page, with a choice between the important entries and all of them.
 * Notifications reads the entries from the store, filters them by the pressed tab and leaves their
 * order and grouping to NotificationGroup. The choice is local state, so it starts at the
 * important ones whenever the page is mounted.
 */
import { type MessageId, Translation } from '@orvel/content';
import { useContext, useLayoutEffect, useState } from 'react';
import { Card } from '../../components/common/Card.tsx';
import { LayoutContext } from '../../components/common/LayoutContext.ts';
import { Section } from '../../components/common/Section.tsx';
import { useSelector } from '../../hooks/useSelector.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { NotificationGroup } from './NotificationGroup.tsx';
import styles from './NotificationsPage.module.css';

/**
 * Widened to strings, so that includes accepts an entry's type that isn't in the list.
 */
const IMPORTANT_TYPES: readonly string[] = WALLET_CONSTANTS.IMPORTANT_NOTIFICATION_TYPES;

const Notifications = () => {
  const [showsAll, setShowsAll] = useState(false);
  const entries = useSelector(({ notifications }) => notifications, Object.is);
  // Each tab stands for one value of showsAll, so exactly one of the two is pressed.
  const renderTab = (title: MessageId, isAll: boolean) => (
    <button
      type="button"
      className={styles.tab}
      aria-pressed={showsAll === isAll}
      onClick={() => setShowsAll(isAll)}
    >
      <Translation id={title} />
    </button>
  );
  return (
    <div className={styles.panel}>
      <div className={styles.tabs}>
        {renderTab('NOTIFICATIONS_IMPORTANT_TITLE', false)}
        {renderTab('NOTIFICATIONS_ALL_TITLE', true)}
      </div>
      <div className={styles.body}>
        <NotificationGroup
          notifications={entries.filter(({ type }) => showsAll || IMPORTANT_TYPES.includes(type))}
        />
      </div>
    </div>
  );
};

export const NotificationsPage = () => {
  const { setLayout } = useContext(LayoutContext);
  // The setter is optional in the context, hence the guarded call. It's called without arguments,
  // and before the browser paints.
  useLayoutEffect(() => setLayout?.(), [setLayout]);
  return (
    <Section isMain heading={<Translation id="NOTIFICATIONS_TITLE" />} data-test="@notifications">
      <Card noPadding>
        <Notifications />
      </Card>
    </Section>
  );
};
