/*
 * Frames the pages that follow a trade form, and puts a back button with the account's name where
 * the app's layout has its top panel. The frame hands title and panel to the layout context; the
 * panel then reads the account from the store by itself. The content sits between the account
 * mode's notice and the partner's footer.
 */
import { Icon } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { type ReactNode, useContext, useLayoutEffect } from 'react';
import { gotoTradePage } from '../../../actions/trade/tradeActions.ts';
import { AccountMode } from '../../../components/account/AccountMode.tsx';
import { LayoutContext } from '../../../components/common/LayoutContext.ts';
import { AccountLabeling } from '../../../components/labeling/AccountLabeling.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import shared from '../trade.module.css';
import { CoinmarketFooter } from './CoinmarketFooter.tsx';
import styles from './FlowLayout.module.css';

/**
 * Rendered by whoever takes it from the layout context, not in this tree. With its own
 * subscription it follows a change of account without the frame setting the layout again.
 */
const CoinmarketTopPanel = ({ type }: { type: FlowType }) => {
  const actions = useActions({ gotoTradePage });
  const account = useSelector(({ wallet }) => wallet.selectedAccount.account, Object.is);
  // Without an account there is neither a label to show nor a form to return to, so the panel
  // stays empty.
  if (!account) return null;
  return (
    <h1 className={styles.panel}>
      <button
        type="button"
        data-test="@trade/back"
        onClick={() => void actions.gotoTradePage(type, 'form', account)}
      >
        <Icon icon="ARROW_LEFT" size={20} color="currentColor" />
        <AccountLabeling account={account} />
      </button>
    </h1>
  );
};

/** The frame of offers and details: no menus, only the way back to the form. */
export const FlowLayout = ({ type, children }: { type: FlowType; children: ReactNode }) => {
  const { setLayout } = useContext(LayoutContext);
  const title = useTranslation().translationString('TR_NAV_TRADE');
  // The mode is read only once the account is loaded; in other states AccountMode gets undefined.
  const mode = useSelector(({ wallet: { selectedAccount } }) =>
    selectedAccount.status === 'loaded' ? selectedAccount.mode : undefined,
  );
  // A layout effect runs before the browser paints, so the former page's title doesn't flash up.
  // The panel element is new on each run, and is built inside the effect so that it needn't be a
  // dependency.
  useLayoutEffect(
    () => setLayout?.(title, undefined, <CoinmarketTopPanel type={type} />),
    [setLayout, title, type],
  );
  return (
    <>
      <div className={shared.stack}>
        <AccountMode mode={mode} />
        {children}
      </div>
      <CoinmarketFooter />
    </>
  );
};

/** A card for what happens, with the trade's summary beside it. */
export const WithSummary = ({ summary, children }: { summary: ReactNode; children: ReactNode }) => (
  <div className={styles.columns}>
    {children}
    {summary}
  </div>
);
