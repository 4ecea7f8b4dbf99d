/*
 * Gives the settings pages a common column and puts their menu and window title into the app's
 * layout. The layout isn't rendered here but handed over through LayoutContext, with the menu
 * built from the table of pages.
 */
import { type MessageId, Translation } from '@orvel/content';
import { type ReactNode, useContext, useLayoutEffect } from 'react';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { LayoutContext } from '../common/LayoutContext.ts';
import { NavigationPanel } from '../common/NavigationPanel.tsx';
import { AppNavigation } from '../navigation/AppNavigation.tsx';
import styles from './SettingsLayout.module.css';

/**
 * The menu keeps this order, and each route name also ends up in its entry's data-test.
 */
const PAGES: [route: RouteName, title: MessageId][] = [
  ['settings-index', 'TR_GENERAL'],
  ['settings-device', 'TR_DEVICE'],
  ['settings-coins', 'TR_COINS'],
];

const SettingsMenu = () => {
  const actions = useActions({ goto });
  const items = PAGES.map(([id, title]) => ({
    id,
    title: <Translation id={title} />,
    position: 'primary' as const,
    callback: () => actions.goto(id),
    'data-test': `@settings/menu/${id}`,
  }));
  return (
    <NavigationPanel title={<Translation id="TR_SETTINGS" />} navigation={<AppNavigation items={items} />} />
  );
};

interface SettingsLayoutProps {
  /** Of the window. */
  title?: string;
  'data-test'?: string;
  children?: ReactNode;
}

export const SettingsLayout = ({ title = 'Settings', ...rest }: SettingsLayoutProps) => {
  const { setLayout } = useContext(LayoutContext);
  // A layout effect, so title and menu are set before the browser paints. It runs again when the
  // title changes.
  useLayoutEffect(() => setLayout?.(title, undefined, <SettingsMenu />), [setLayout, title]);
  // The children are among the rest props.
  return <div {...rest} className={styles.column} />;
};
