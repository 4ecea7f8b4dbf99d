/*
 * Shows an account's past and running trades as cards under a header that counts them by kind. The
 * trades come from the store through a selector, while the account prop serves the rows' balance
 * watch and their buttons. One table gives each kind its texts and also decides which kinds are
 * listed and counted, and in what order. Each row derives its two amounts and its status from the
 * trade, then leaves the choice of button to a separate component with its own busy state.
 */
import { Button, Card, cx, H3, Icon } from '@orvel/components';
import { FormattedDate, type MessageId, Translation } from '@orvel/content';
import { Fragment } from 'react';
import { buyAgain } from '../../../actions/trade/quoteActions.ts';
import { openTradeDetail } from '../../../actions/trade/tradeActions.ts';
import { HiddenPlaceholder } from '../../../components/common/HiddenPlaceholder.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { CoinmarketTrade, TradeType } from '../../../state/wallet/CoinmarketState.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getSides } from '../../../utils/trade/tradeAmounts.ts';
import { getAccountParams } from '../../../utils/trade/tradeAssets.ts';
import { getTradeId, selectAccountTrades } from '../../../utils/trade/tradeSelectors.ts';
import { getStatusLabel } from '../../../utils/trade/tradeStatus.ts';
import shared from '../trade.module.css';
import { useBusy } from '../useBusy.ts';
import { useWatchTrade } from '../useWatchTrade.ts';
import styles from './AccountTransactions.module.css';
import { FormattedTradeAmount } from './FormattedTradeAmount.tsx';
import { CoinmarketPaymentType, CoinmarketProviderInfo } from './partnerInfo.tsx';

/**
 * The keys do three jobs: they pick the texts, filter the trades to show, and set the order of the
 * counts in the header. The Record type makes the compiler ask for an entry when a trade type is
 * added. For buy, sell and exchange, title and id come from the spread texts.
 */
const KINDS: Record<TradeType, Record<'title' | 'count' | 'id', MessageId>> = {
  buy: { ...TRADE_FLOWS.buy.texts, count: 'TR_TRADE_BUYS' },
  sell: { ...TRADE_FLOWS.sell.texts, count: 'TR_TRADE_SELLS' },
  exchange: { ...TRADE_FLOWS.exchange.texts, count: 'TR_TRADE_EXCHANGES' },
  spend: { title: 'TR_NAV_SPEND', id: 'TR_SPEND_TRANS_ID', count: 'TR_TRADE_SPENDS' },
};

/**
 * Keyed by the tone from getStatusLabel. The same tone also names a class in the style module, so
 * a new tone needs an entry in both places.
 */
const ICONS = { open: 'CLOCK', attention: 'WARNING', failed: 'CROSS', done: 'CHECK' } as const;

interface RowProps {
  trade: CoinmarketTrade;
  account: Account;
}

/**
 * Both hooks run before the return for spend, since React needs the same hooks in the same order
 * on each render.
 */
const Action = ({ trade: { tradeType: type, key, data }, account }: RowProps) => {
  const actions = useActions({ buyAgain, openTradeDetail });
  const [isBusy, run] = useBusy();
  // A spend row gets no button. Past this line the type is buy, sell or exchange, so TRADE_FLOWS
  // is looked up for these three alone.
  if (type === 'spend') return null;
  // A buy with status SUCCESS offers to buy again and shows the loading state meanwhile. A buy of
  // another status, or a sell or exchange of whatever status, opens its details instead.
  return type === 'buy' && data.status === 'SUCCESS' ? (
    <Button
      variant="tertiary"
      isLoading={isBusy}
      onClick={() => void run(() => actions.buyAgain(account, data))}
    >
      <Translation id="TR_BUY_BUY_AGAIN" />
    </Button>
  ) : (
    <Button
      variant="tertiary"
      onClick={() => void actions.openTradeDetail(type, key, getAccountParams(account))}
    >
      <Translation id={TRADE_FLOWS[type].texts.viewDetails} />
    </Button>
  );
};

/**
 * A component of its own because it calls a hook for its trade, which a loop in the parent may not
 * do. The parent keys it by trade.key, so a watch stays with its trade when the list changes.
 */
const TradeRow = ({ trade, account }: RowProps) => {
  useWatchTrade(trade, account.balance);
  const { tradeType: type, date, data } = trade;
  // A spend prints its from side as plain text without an arrow, so '25' and 'EUR' read "25 EUR";
  // the other kinds go through FormattedTradeAmount. The id line prefers a sell's paymentId and
  // falls back to getTradeId.
  const { from, to } = getSides(type, data);
  const { label, tone } = getStatusLabel(trade);

  return (
    <Card className={styles.trade} data-test={`@trade/history/${type}`}>
      <div className={styles.lines}>
        <HiddenPlaceholder className={styles.amounts}>
          {type === 'spend' ? (
            `${from.amount ?? ''} ${from.currency ?? ''}`
          ) : (
            <FormattedTradeAmount {...from} />
          )}
          {type !== 'spend' && <Icon icon="ARROW_RIGHT" size={13} />}
          <FormattedTradeAmount {...to} />
        </HiddenPlaceholder>
        <div className={styles.facts}>
          <span className={shared.caption}>
            <Translation id={KINDS[type].title} />
          </span>
          • <FormattedDate value={date} date time /> •
          <span className={cx(styles.status, styles[tone])}>
            <Icon icon={ICONS[tone]} size={12} color="currentColor" />
            <Translation id={label} />
          </span>
        </div>
        <div className={shared.ellipsis}>
          <Translation id={KINDS[type].id} /> {(type === 'sell' && data.paymentId) || getTradeId(type, data)}
        </div>
      </div>
      <div className={styles.provider}>
        <CoinmarketProviderInfo type={type} exchange={data.exchange} />
        {(type === 'buy' || type === 'sell') && <CoinmarketPaymentType method={data.paymentMethod} />}
      </div>
      <Action trade={trade} account={account} />
    </Card>
  );
};

/** The account's trades. Each open one is watched while it is shown. */
export const AccountTransactions = ({ account }: { account: Account }) => {
  // Drops trades whose type has no entry in KINDS, as a row would fail on reading its title. The
  // filter works on the hook's result, so the new array it makes takes no part in the store's
  // comparison.
  const trades = useSelector(selectAccountTrades).filter(({ tradeType }) => tradeType in KINDS);
  // Tested after the filter, so an account with nothing but unlisted kinds gets this message too.
  if (!trades.length) {
    return (
      <div className={cx(shared.muted, styles.none)}>
        <Translation id="TR_BUY_NOT_TRANSACTIONS" />
      </div>
    );
  }
  return (
    <section className={styles.history}>
      <header>
        <H3>
          <Translation id="TR_BUY_ACCOUNT_TRANSACTIONS" />
        </H3>
        <div className={shared.muted}>
          {Object.entries(KINDS).map(([type, { count }], index) => (
            <Fragment key={type}>
              {index > 0 && ' • '}
              <Translation
                id={count}
                values={{ count: trades.filter(({ tradeType }) => tradeType === type).length }}
              />
            </Fragment>
          ))}
        </div>
      </header>
      {trades.map((trade) => (
        <TradeRow key={trade.key} trade={trade} account={account} />
      ))}
    </section>
  );
};
