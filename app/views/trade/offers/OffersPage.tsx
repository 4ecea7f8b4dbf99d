/*
 * Frames the offer pages of the trade flows and draws the parts they share. OffersPage gets the
 * account from TradePage and passes it to WithRequest, which reads the flow's stored request and
 * renders the given view only when that request belongs to this account. The view then puts its
 * results through OfferLists, which shows a spinner, the caller's lists or the NoOffers card.
 * NoOffers and CoinmarketRefreshTime read the same timer, so the countdown and the reload button
 * follow one state.
 */
import { Button, Card, CoinLogo, H2, Icon, Loader } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ComponentType, ReactNode } from 'react';
import { gotoTradePage } from '../../../actions/trade/tradeActions.ts';
import { Image } from '../../../components/common/Image.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { CoinmarketState, FlowType } from '../../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest } from '../../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getAccountMark } from '../../../utils/trade/getAccountMark.ts';
import type { QuoteLists } from '../../../utils/trade/quotes.ts';
import type { TradeSides } from '../../../utils/trade/tradeAmounts.ts';
import { isRequestOf } from '../../../utils/trade/tradeAssets.ts';
import { selectIsOfOtherWallet } from '../../../utils/trade/tradeSelectors.ts';
import { FlowLayout } from '../frame/FlowLayout.tsx';
import { FormattedTradeAmount } from '../frame/FormattedTradeAmount.tsx';
import { OtherWallet } from '../frame/OtherWallet.tsx';
import { PartnerCoinIcon } from '../frame/partnerInfo.tsx';
import { TradePage } from '../frame/TradePage.tsx';
import shared from '../trade.module.css';
import { useBackToForm } from '../useBackToForm.ts';
import styles from './offers.module.css';
import type { CoinmarketTimer } from './useCoinmarketTimer.ts';
import type { Offers, OffersProps } from './useOffers.ts';

/**
 * Ties the view to its flow: the view's props are built from the request type stored under the
 * same flow key, so a view written for sell requests can't be combined with the type "buy".
 */
interface PageProps<Type extends FlowType> {
  type: Type;
  view: ComponentType<OffersProps<NonNullable<CoinmarketState[Type]['quotesRequest']>>>;
}

/**
 * Decides between three outcomes: the notice about another wallet, the view, or nothing at all
 * while useBackToForm is told to act. The view therefore gets a request that is present and
 * matches the account, and needn't check either again.
 */
const WithRequest = <Type extends FlowType>({
  type,
  view: View,
  account,
}: PageProps<Type> & { account: Account }) => {
  const request = useSelector(({ wallet }) => wallet.coinmarket[type].quotesRequest, Object.is);
  const owner = useSelector(({ wallet }) => wallet.coinmarket[type].owner);
  const isOfOtherWallet = useSelector((state) => selectIsOfOtherWallet(state, type, account));
  // Another wallet may have been opened on this page; a provider's link can name a coin of which it has none.
  const fits =
    !!request && owner === getAccountMark(account) && isRequestOf(account, request as QuoteRequest);
  // The hook has to run before the early return below, as hooks must be called in the same order
  // on each render. Its flag is true when no usable request exists, for example when nothing is
  // stored, but stays false for another wallet's trade, which gets its own notice instead.
  useBackToForm(type, account, !fits && !isOfOtherWallet);
  if (isOfOtherWallet) return <OtherWallet type={type} account={account} />;
  return (
    fits && (
      <FlowLayout type={type}>
        <View account={account} request={request} />
      </FlowLayout>
    )
  );
};

export const OffersPage = <Type extends FlowType>(props: PageProps<Type>) => (
  <TradePage title={TRADE_FLOWS[props.type].texts.title} returnsFrom={props.type}>
    {(account) => <WithRequest {...props} account={account} />}
  </TradePage>
);

/**
 * Shows a spinner while loading, nothing while the timer stands still, and otherwise the label
 * with the countdown. The minute is a fixed 0 and the seconds are padded to two digits, so 7
 * becomes 0:07; the format holds for counts below 60.
 */
export const CoinmarketRefreshTime = ({ timer, label }: { timer: CoinmarketTimer; label: MessageId }) => {
  if (timer.isLoading) return <Loader size={15} />;
  if (!timer.isRunning) return null;
  return (
    <div className={shared.muted}>
      <Translation id={label} />{' '}
      <span className={styles.time}>0:{String(timer.secondsLeft).padStart(2, '0')}</span>
    </div>
  );
};

interface HeadingProps {
  sides: TradeSides;
  account: Account;
  children?: ReactNode;
}

/** What is traded for what; only the side that was typed has an amount. */
export const OffersHeading = ({ sides: { from, to }, account, children }: HeadingProps) => {
  // The account's own coin stands on exactly one side. When fiat pays for it, the logo goes to the
  // right of the arrow; otherwise it goes to the left, and the right side gets a partner icon
  // unless it is fiat. Selling BTC for EUR thus shows one logo, while swapping BTC for another
  // coin shows two.
  const logo = <CoinLogo symbol={account.symbol} size={24} />;
  return (
    <div className={styles.heading}>
      <H2 className={shared.row}>
        {!from.isFiat && logo}
        <FormattedTradeAmount {...from} />
        <Icon icon="ARROW_RIGHT_LONG" size={20} className={styles.arrow} />
        {from.isFiat ? logo : !to.isFiat && <PartnerCoinIcon ticker={to.currency} size={24} />}
        <FormattedTradeAmount {...to} />
      </H2>
      {children}
    </div>
  );
};

const NoOffers = ({ offers: { type, account, lists, timer, getQuotes } }: { offers: Offers }) => {
  const actions = useActions({ gotoTradePage });
  // Absent lists mean that loading failed, whereas lists that are all empty mean that the partner
  // had nothing to offer. Only a failure brings the countdown and the reload button, and it makes
  // the way back to the form the secondary button.
  const hasLoadingFailed = !lists;
  return (
    <Card noPadding>
      <div className={shared.message}>
        <Image image="NO_TRANSACTION" />
        <H2>
          <Translation id="TR_COINMARKET_NO_OFFERS_HEADER" />
        </H2>
        <p>
          <Translation
            id={
              hasLoadingFailed
                ? 'TR_COINMARKET_NO_OFFERS_LOADING_FAILED_MESSAGE'
                : 'TR_COINMARKET_NO_OFFERS_MESSAGE'
            }
          />
        </p>
        {hasLoadingFailed && (
          <CoinmarketRefreshTime timer={timer} label="TR_COINMARKET_NO_OFFERS_AUTORELOADING_IN" />
        )}
        <div className={shared.buttons}>
          <Button
            variant={hasLoadingFailed ? 'secondary' : 'primary'}
            onClick={() => void actions.gotoTradePage(type, 'form', account)}
          >
            <Translation id="TR_COINMARKET_NO_OFFERS_BACK_BUTTON" />
          </Button>
          {hasLoadingFailed && (
            <Button isDisabled={timer.isLoading} onClick={() => void getQuotes()}>
              <Translation id="TR_COINMARKET_NO_OFFERS_RELOAD_PAGE_BUTTON" />
            </Button>
          )}
        </div>
      </div>
    </Card>
  );
};

/** The lists of offers, or why there are none. */
export const OfferLists = ({
  offers,
  children,
}: {
  offers: Offers;
  /**
   * Called only once at least one list has an entry; single lists may still be empty.
   */
  children(lists: QuoteLists): ReactNode;
}) => {
  const { lists } = offers;
  // This has to be tested first: 'loading' is a string, and the check for entries below works on
  // arrays.
  if (lists === 'loading') {
    return (
      <Card className={shared.message}>
        <Loader size={64} />
      </Card>
    );
  }
  // One filled list is enough. With lists of 0 and 2 offers the children are drawn; with 0 and 0,
  // or with no lists at all, NoOffers takes over and works out which of the two cases it is.
  return lists?.some((list) => list.length) ? children(lists) : <NoOffers offers={offers} />;
};
