/*
 * Shows a trade as a status card beside its summary, for buying, selling and exchanging alike. The
 * exported pages fix the flow, TradePage hands in the account, Detail picks the trade from the
 * store, and Status turns it into texts and buttons by way of getStatusView. Without a trade to
 * show, the page either tells of another wallet or goes back to the form.
 */
import { Button, Card, H2, Loader } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect, useEffectEvent } from 'react';
import { openPaymentGateway } from '../../../actions/trade/buyActions.ts';
import { resumeOrder } from '../../../actions/trade/openOrders.ts';
import { listenToReturns } from '../../../actions/trade/providerPages.ts';
import { gotoTradePage } from '../../../actions/trade/tradeActions.ts';
import { Image } from '../../../components/common/Image.tsx';
import { LinkButton } from '../../../components/common/LinkButton.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { CoinmarketTrade, FlowType } from '../../../state/wallet/CoinmarketState.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getTradeId, selectIsOfOtherWallet, selectShownTrade } from '../../../utils/trade/tradeSelectors.ts';
import { getStatusView } from '../../../utils/trade/tradeStatus.ts';
import { FlowLayout, WithSummary } from '../frame/FlowLayout.tsx';
import { OtherWallet } from '../frame/OtherWallet.tsx';
import { useProvider } from '../frame/partnerInfo.tsx';
import { TradePage } from '../frame/TradePage.tsx';
import { TradeSummary } from '../frame/TradeSummary.tsx';
import shared from '../trade.module.css';
import { useBackToForm } from '../useBackToForm.ts';
import { useBusy } from '../useBusy.ts';
import { useWatchTrade } from '../useWatchTrade.ts';
import styles from './TradeDetail.module.css';

interface Props {
  type: FlowType;
  account: Account;
}

const Status = ({ type, account, trade }: Props & { trade: CoinmarketTrade }) => {
  useWatchTrade(trade, account.balance);
  const actions = useActions({ gotoTradePage, openPaymentGateway, resumeOrder });
  // The gateway and resume buttons share this one busy state, so an action started by either shows
  // as loading on both.
  const [isBusy, run] = useBusy();
  const { provider, providerName } = useProvider(type, trade.data.exchange);
  // A part that the view leaves unset is left out of the card, except the image, whose place the
  // loader takes. The note is a pair: its first text is set in bold, the second follows it.
  const { image, title, text, note, support, kyc, gateway, resume, back } = getStatusView(trade);
  // The provider's status page goes before its general support page. With orderId as the key
  // field, {{orderId}} in the address gives way to the trade's id, and an id such as a/b is
  // encoded to a%2Fb to stay a single path segment. Encoding also turns a $ into %24, which
  // replace would otherwise read as a pattern. An address without the placeholder passes
  // unchanged.
  const supportUrl = (provider?.statusUrl || provider?.supportUrl)?.replace(
    `{{${TRADE_FLOWS[type].keyField}}}`,
    encodeURIComponent(getTradeId(type, trade.data) ?? ''),
  );

  return (
    <Card noPadding className={styles.status}>
      <div className={shared.message} role="status">
        {image ? <Image image={image} /> : <Loader size={64} />}
        <H2>
          <Translation id={title} />
        </H2>
        {text && (
          <p>
            <Translation id={text} values={{ providerName }} />
          </p>
        )}
        {note && (
          <p className={styles.note}>
            <strong>
              <Translation id={note[0]} />
            </strong>
            <Translation id={note[1]} />
          </p>
        )}
        <div className={shared.buttons}>
          {support && supportUrl && (
            <LinkButton variant="tertiary" href={supportUrl}>
              <Translation id={support} />
            </LinkButton>
          )}
          {kyc && provider?.kycUrl && (
            <LinkButton variant="tertiary" href={provider.kycUrl}>
              <Translation id={kyc} />
            </LinkButton>
          )}
        </div>
        {gateway && (
          <Button
            isLoading={isBusy}
            onClick={() => void run(() => actions.openPaymentGateway(account, trade))}
          >
            <Translation id={gateway} />
          </Button>
        )}
        {resume && (
          <Button isLoading={isBusy} onClick={() => void run(() => actions.resumeOrder(account, trade))}>
            <Translation id={resume} />
          </Button>
        )}
        {back && (
          <Button onClick={() => void actions.gotoTradePage(type, 'form', account)}>
            <Translation id={back} />
          </Button>
        )}
      </div>
    </Card>
  );
};

const Detail = ({ type, account }: Props) => {
  const trade = useSelector((state) => selectShownTrade(state, type));
  const isOfOtherWallet = useSelector((state) => selectIsOfOtherWallet(state, type, account));
  // Stands before the early return because hooks must run on every render. The way back to the
  // form is taken only if there is no trade and it isn't known to be another wallet's, as that
  // case has a message of its own.
  useBackToForm(type, account, !trade && !isOfOtherWallet);
  // If neither case holds, this is false and renders nothing while the form is being opened.
  if (!trade) return isOfOtherWallet && <OtherWallet type={type} account={account} />;
  return (
    <FlowLayout type={type}>
      <WithSummary
        summary={
          <TradeSummary
            type={type}
            trade={trade.data}
            account={account}
            transactionId={getTradeId(type, trade.data)}
          />
        }
      >
        <Status type={type} account={account} trade={trade} />
      </WithSummary>
    </FlowLayout>
  );
};

/**
 * Detail needs an account from its first render, so it is created inside the function that
 * TradePage calls with one.
 */
const DetailPage = ({ type }: Pick<Props, 'type'>) => (
  <TradePage title={TRADE_FLOWS[type].texts.title} returnsFrom={type}>
    {(account) => <Detail type={type} account={account} />}
  </TradePage>
);

export const CoinmarketBuyDetailPage = () => {
  const actions = useActions({ listenToReturns });
  // As an effect event, the call stays out of the effect's dependencies, so a new actions object
  // on a later render doesn't start the listening again.
  const listen = useEffectEvent(() => actions.listenToReturns());
  // The arrow passes on what listenToReturns gives; if that is a function, React runs it as the
  // clean-up when the page goes.
  useEffect(() => listen(), []);
  return <DetailPage type="buy" />;
};
export const CoinmarketSellDetailPage = () => <DetailPage type="sell" />;
export const CoinmarketExchangeDetailPage = () => <DetailPage type="exchange" />;
