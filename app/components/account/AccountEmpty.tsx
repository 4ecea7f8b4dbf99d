/*
 * Shows the page of an account without payments, with one button to receive coins and one to buy
 * them. Both buttons take their common fields from leadTo and add their own text and look. A click
 * starts the navigation and reports which button was used.
 */
import { Translation } from '@orvel/content';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { AccountExceptionLayout } from './AccountExceptionLayout.tsx';
import { AccountTypeBanner } from './AccountTypeBanner.tsx';

/** Invites the first payment into an account. */
export const AccountEmpty = ({ account: { symbol, path } }: { account: Account }) => {
  const actions = useActions({ goto });
  const { report } = useAnalytics();
  // The capitals are for the texts; analytics gets the symbol as it is.
  const values = { network: symbol.toUpperCase() };

  // The key also goes into the test id and the name of the reported event, so renaming it changes
  // both. For buy the event is accounts/empty-account/buy.
  const leadTo = (key: 'receive' | 'buy', route: RouteName) => ({
    key,
    'data-test': `@accounts/empty-account/${key}`,
    onClick: () => {
      // The navigation isn't awaited, so the report doesn't depend on its outcome.
      void actions.goto(route, undefined, true);
      report({ type: `accounts/empty-account/${key}`, payload: { symbol } });
    },
  });

  return (
    <>
      <AccountTypeBanner path={path} />
      <AccountExceptionLayout
        image="CLOUDY"
        title={<Translation id="TR_ACCOUNT_IS_EMPTY_TITLE" />}
        description={<Translation id="TR_ACCOUNT_IS_EMPTY_DESCRIPTION" values={values} />}
        actions={[
          {
            ...leadTo('receive', 'wallet-receive'),
            variant: 'secondary',
            children: <Translation id="TR_RECEIVE_NETWORK" values={values} />,
          },
          {
            ...leadTo('buy', 'wallet-coinmarket-buy'),
            children: <Translation id="TR_BUY_NETWORK" values={values} />,
          },
        ]}
      />
    </>
  );
};
