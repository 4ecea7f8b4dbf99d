import { H3 } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useContext, useEffect, useLayoutEffect } from 'react';
import { followReturn } from '../../actions/trade/providerPages.ts';
import { LayoutContext } from '../../components/common/LayoutContext.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { LOCK_UI } from '../../tables/LOCKS.ts';
import { readReturnPath } from '../../utils/trade/returnPath.ts';
import styles from './trade.module.css';

/** Where the application starts when a provider's page sends the user back. */
export const CoinmarketRedirectPage = () => {
  const actions = useActions({ followReturn });
  const { setLayout } = useContext(LayoutContext);
  // The new start may ask for the PIN or the passphrase, and no page can be left under a prompt.
  const hash = useSelector(({ router, modal, orvel }) => {
    const isFree = modal.context === '@modal/context-none' && !orvel.locks.includes(LOCK_UI);
    return isFree && router.route?.name === 'wallet-coinmarket-redirect' ? router.hash : undefined;
  });
  useLayoutEffect(() => setLayout?.(), [setLayout]);
  useEffect(() => {
    const target = hash && readReturnPath(hash);
    if (target) void actions.followReturn(target);
  });

  return (
    <div className={styles.message}>
      <H3>
        <Translation id="TR_TRADE_REDIRECTING" />
      </H3>
    </div>
  );
};
