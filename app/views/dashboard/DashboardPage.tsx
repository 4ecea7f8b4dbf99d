/*
 * Stacks the portfolio, assets, security and news sections. It passes them no props, so each finds
 * its own data and decides for itself what to show.
 */
import { useContext, useLayoutEffect } from 'react';
import { LayoutContext } from '../../components/common/LayoutContext.ts';
import { AssetsCard } from './AssetsCard.tsx';
import styles from './DashboardPage.module.css';
import { NewsFeed } from './NewsFeed.tsx';
import { PortfolioCard } from './PortfolioCard.tsx';
import { SecurityFeatures } from './SecurityFeatures.tsx';

/** The overview of the selected wallet. */
export const DashboardPage = () => {
  const { setLayout } = useContext(LayoutContext);
  // Runs before the browser paints; where no setter is provided, it does nothing.
  useLayoutEffect(() => setLayout?.(), [setLayout]);
  return (
    <div className={styles.page} data-test="@dashboard/index">
      <PortfolioCard />
      <AssetsCard />
      <SecurityFeatures />
      <NewsFeed />
    </div>
  );
};
