/*
 * Shows the wallet's total worth, and beneath it the graph or whatever explains its absence.
 * PortfolioCard reduces accounts, discovery status and the hidden flag to a few conditions, from
 * which the body, the header buttons and the warning all follow. DashboardGraph then handles the
 * loading and failing of the histories for the accounts that can be drawn.
 */
import { Button, Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { setFlag } from '../../actions/orvel/orvelActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { updateGraphData } from '../../actions/wallet/graphActions.ts';
import { Card } from '../../components/common/Card.tsx';
import { QuestionTooltip } from '../../components/common/QuestionTooltip.tsx';
import { Section } from '../../components/common/Section.tsx';
import { TotalFiatValue } from '../../components/common/TotalFiatValue.tsx';
import { GraphViewMenu } from '../../components/graph/GraphViewMenu.tsx';
import {
  GraphFailure,
  GraphOmission,
  SkeletonTransactionsGraph,
} from '../../components/graph/graphStates.tsx';
import { RangeSelector } from '../../components/graph/RangeSelector.tsx';
import { TransactionsGraph } from '../../components/graph/TransactionsGraph.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDeviceAccounts } from '../../hooks/useDeviceAccounts.ts';
import { useDiscovery } from '../../hooks/useDiscovery.ts';
import { useGraphPoints } from '../../hooks/useGraphPoints.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { isSameAccount } from '../../utils/account/accountIdentity.ts';
import { isTestnet } from '../../utils/network/getNetwork.ts';
import { EmptyWallet, Exception } from './Exception.tsx';
import styles from './PortfolioCard.module.css';

/** Test coins are worth nothing, and the XRP Ledger has no balance history. */
const isDrawn = ({ symbol, networkType }: Account) => !isTestnet(symbol) && networkType !== 'ripple';

const DashboardGraph = ({ accounts }: { accounts: Account[] }) => {
  const actions = useActions({ updateGraphData });
  const { entries, points, xTicks, selectedRange, localCurrency, isLoading, isFailed } = useGraphPoints(
    accounts,
    'dashboard',
  );
  // A failed graph has nothing to draw, so all accounts are asked for again. When only some
  // histories are lacking, the graph stays and the retry further down covers just those.
  if (isFailed) return <GraphFailure onRetry={() => actions.updateGraphData(accounts)} />;
  if (isLoading) return <SkeletonTransactionsGraph />;
  // The accounts whose history ended in an error; they are counted in the note under the graph.
  const omitted = accounts.filter((account) =>
    entries.some((entry) => entry.error && isSameAccount(entry.account, account)),
  );
  return (
    <div data-test="@dashboard/graph">
      <TransactionsGraph
        data={points}
        xTicks={xTicks}
        selectedRange={selectedRange}
        localCurrency={localCurrency}
      />
      {omitted.length > 0 && (
        <GraphOmission accountsCount={omitted.length} onRetry={() => actions.updateGraphData(omitted)} />
      )}
    </div>
  );
};

/** What the wallet is worth, and how that came about. */
export const PortfolioCard = () => {
  const actions = useActions({ goto, setFlag, updateGraphData });
  const accounts = useDeviceAccounts();
  const discoveryStatus = useDiscovery().getDiscoveryStatus();
  const isGraphHidden = useSelector(({ orvel }) => orvel.flags.dashboardGraphHidden);

  const hasFunds = accounts.some(({ empty }) => !empty);
  // Some accounts with funds were found, but others are missing. What was found is worth showing,
  // so this status is dropped below and a warning under the body takes its place.
  const isIncomplete = hasFunds && discoveryStatus?.type === 'accounts-missing';
  const status = isIncomplete ? undefined : discoveryStatus;
  // Calls the wallet empty only when no status is left. During a search or after a failure, having
  // no funds yet proves nothing.
  const isEmpty = !status && !hasFunds;
  const drawn = accounts.filter(isDrawn);
  // Ignores the hidden flag on purpose: the view menu depends on this and must remain to show the
  // graph again. The range selector depends on the next condition and goes away with the graph.
  const hasGraph = !status && !isEmpty && drawn.length > 0;
  const showGraphControls = hasGraph && !isGraphHidden;
  // Looks at all accounts, not just the drawn ones. A wallet with bitcoin and ripple accounts gets
  // the hint, though the ripple ones were filtered out of the graph.
  const isGraphPartial =
    !status && !isEmpty && !isGraphHidden && accounts.some(({ networkType }) => networkType !== 'bitcoin');

  // The order matters. Exceptions and the empty wallet's notice appear even if the graph is
  // hidden, while the check for hiding comes before the skeleton, so that a hidden graph has no
  // placeholder either. A wallet of test coins alone ends at the last line with false, and no body
  // is rendered.
  const getBody = () => {
    if (status?.status === 'exception') return <Exception type={status.type} />;
    if (isEmpty) return <EmptyWallet />;
    if (isGraphHidden) return null;
    if (status) return <SkeletonTransactionsGraph data-test="@dashboard/loading" />;
    return hasGraph && <DashboardGraph accounts={drawn} />;
  };
  const body = getBody();

  // The total receives every account, including those that aren't drawn. Choosing a range asks for
  // history with newAccountsOnly, unlike the retries in the graph, which name the accounts to load
  // again.
  return (
    <Section
      isMain
      heading={
        <div className={styles.heading}>
          <Translation id="TR_MY_PORTFOLIO" />
          {isGraphPartial && <QuestionTooltip tooltip="TR_GRAPH_MISSING_DATA" />}
        </div>
      }
      actions={
        hasGraph && (
          <GraphViewMenu
            options={[
              {
                key: 'hide',
                icon: isGraphHidden ? 'SHOW' : 'HIDE',
                label: <Translation id={isGraphHidden ? 'TR_SHOW_GRAPH' : 'TR_HIDE_GRAPH'} />,
                callback: () => void actions.setFlag('dashboardGraphHidden', !isGraphHidden),
              },
            ]}
          />
        )
      }
    >
      <Card noPadding>
        <div className={styles.header}>
          <div className={styles.total}>
            <TotalFiatValue
              accounts={accounts}
              isLoading={status?.status === 'loading'}
              intensity={7}
              data-test="@dashboard/total"
            />
          </div>
          {isEmpty && (
            <Button onClick={() => actions.goto('wallet-receive')}>
              <Translation id="TR_RECEIVE" />
            </Button>
          )}
          {showGraphControls && (
            <RangeSelector
              align="right"
              onSelectedRange={() => actions.updateGraphData(drawn, { newAccountsOnly: true })}
            />
          )}
        </div>
        {body && <div className={styles.body}>{body}</div>}
        {isIncomplete && (
          <div className={styles.incomplete} data-test="@dashboard/accounts-missing">
            <Icon icon="WARNING" size={16} color="var(--TYPE_ORANGE)" />
            <Translation id="TR_ACCOUNTS_MISSING_DESC" />
          </div>
        )}
      </Card>
    </Section>
  );
};
