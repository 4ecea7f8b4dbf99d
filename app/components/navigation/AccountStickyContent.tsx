/*
 * Condenses an account into a logo, a title and its balance in coins and in fiat. The title puts
 * the name of the open form before the account's name, chosen by how the route's name begins.
 */
import { CoinLogo } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { Account } from '../../state/wallet/Account.ts';
import { FiatValue } from '../common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import { AccountLabeling } from '../labeling/AccountLabeling.tsx';
import styles from './AccountStickyContent.module.css';

/**
 * Matched as prefixes, first hit first, so 'wallet-coinmarket-buy' gets the trade title without an
 * entry of its own. An entry whose start begins with that of an earlier one would never be
 * reached.
 */
const FORM_TITLES: [routeStart: string, title: MessageId][] = [
  ['wallet-send', 'TR_NAV_SEND'],
  ['wallet-receive', 'TR_NAV_RECEIVE'],
  ['wallet-coinmarket', 'TR_NAV_TRADE'],
  ['wallet-sign-verify', 'TR_NAV_SIGN_VERIFY'],
];

/** The form, the account and its balance in two lines. */
export const AccountStickyContent = ({ account, routeName }: { account?: Account; routeName: string }) => {
  if (!account) return null;
  const { symbol, formattedBalance } = account;
  // Undefined for a route outside the table; the account's name then stands alone, without the
  // dot.
  const title = FORM_TITLES.find(([start]) => routeName.startsWith(start))?.[1];
  return (
    <div className={styles.content}>
      <CoinLogo symbol={symbol} size={22} className={styles.logo} />
      <div className={styles.title}>
        {title && (
          <>
            <Translation id={title} /> ·{' '}
          </>
        )}
        <AccountLabeling account={account} />
      </div>
      <div className={styles.balance}>
        <FormattedCryptoAmount value={formattedBalance} symbol={symbol} />
        <FiatValue amount={formattedBalance} symbol={symbol} showApproximationIndicator />
      </div>
    </div>
  );
};
