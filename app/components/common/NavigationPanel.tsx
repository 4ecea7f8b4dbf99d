import { cx } from '@orvel/components';
import type { ReactNode } from 'react';
import styles from './NavigationPanel.module.css';

export type PanelWidth = 'default' | 'small';

/** As wide as the page's content below it. */
export const PanelRow = ({ maxWidth, children }: { maxWidth?: PanelWidth; children: ReactNode }) => (
  <div className={cx(styles.row, maxWidth === 'default' && styles.wide)}>{children}</div>
);

interface NavigationPanelProps {
  title: ReactNode;
  navigation?: ReactNode;
  ticker?: ReactNode;
  maxWidth?: PanelWidth;
  /** Below the title. */
  children?: ReactNode;
}

/** Heads the pages of an account or of the settings. The navigation is a sibling, so that it can stick. */
export const NavigationPanel = ({ title, navigation, ticker, maxWidth, children }: NavigationPanelProps) => (
  <>
    <header className={styles.panel}>
      <PanelRow maxWidth={maxWidth}>
        <div className={styles.top}>
          <h1 className={cx(styles.title, !!children && styles.overFigures)}>{title}</h1>
          {ticker}
        </div>
        {children}
      </PanelRow>
    </header>
    {navigation}
  </>
);
