/*
 * Lays out the bar at the top of the frame: the device box, the main destinations as text, and the
 * lesser ones as icons. Each destination works out from the router whether it is the current one,
 * marks itself accordingly and navigates through `goto`.
 */
import { Icon, type IconName } from '@orvel/components';
import { type MessageId, useTranslation } from '@orvel/content';
import { goto } from '../../../actions/router/goto.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { RouteName } from '../../../tables/ROUTES.ts';
import { findRouteByName } from '../../../utils/router/findRoute.ts';
import { DeviceSelector } from './DeviceSelector.tsx';
import styles from './NavigationBar.module.css';

interface DestinationProps {
  route: RouteName;
  label: MessageId;
  /** Shown in the label's place. */
  icon?: IconName;
}

const Destination = ({ route, label, icon }: DestinationProps) => {
  const actions = useActions({ goto });
  // Apps are compared, not route names, so "My accounts" stays current on the send and receive
  // pages as well.
  const isCurrent = useSelector(({ router }) => router.app === findRouteByName(route)?.app);
  // With an icon the text moves to the `title`, which then gives the button its accessible name;
  // tests and screen readers find it by that.
  const text = useTranslation().translationString(label);
  return (
    <button
      type="button"
      className={icon ? styles.icon : styles.link}
      aria-current={isCurrent ? 'page' : undefined}
      title={icon && text}
      data-test={`@orvel/menu/${route}`}
      // Within the wallet the account stays the same.
      onClick={() => actions.goto(route, undefined, isCurrent)}
    >
      {icon ? <Icon icon={icon} size={22} color="currentColor" /> : text}
    </button>
  );
};

export const NavigationBar = () => (
  <nav className={styles.bar}>
    <div className={styles.device}>
      <DeviceSelector />
    </div>
    <div className={styles.links}>
      <Destination route="orvel-index" label="TR_DASHBOARD" />
      <Destination route="wallet-index" label="TR_MY_ACCOUNTS" />
    </div>
    <div className={styles.icons}>
      <Destination route="notifications-index" label="TR_NOTIFICATIONS" icon="NOTIFICATION" />
      <Destination route="settings-index" label="TR_SETTINGS" icon="SETTINGS" />
    </div>
  </nav>
);
