/*
 * Sums up an offer or a trade in a card: what is given, what is received, the provider and, where
 * they apply, the kind of rate, the payment method and the transaction id. The flow's texts supply
 * the labels and getSides the two amounts. An exchange is laid out differently: its account moves
 * from the heading to a note under the first amount, both amounts get a coin icon, and the rate is
 * explained.
 */
import { Button, Card, CoinLogo, cx } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { Monospace } from '../../../components/common/Monospace.tsx';
import { QuestionTooltip } from '../../../components/common/QuestionTooltip.tsx';
import { AccountLabeling } from '../../../components/labeling/AccountLabeling.tsx';
import { useCopyToClipboard } from '../../../hooks/useCopyToClipboard.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getSides } from '../../../utils/trade/tradeAmounts.ts';
import shared from '../trade.module.css';
import { FormattedTradeAmount } from './FormattedTradeAmount.tsx';
import {
  CoinmarketPaymentType,
  CoinmarketProviderInfo,
  PartnerCoinIcon,
  useProvider,
} from './partnerInfo.tsx';
import styles from './TradeSummary.module.css';

/** Where an exchange's coins go. An own account stands for its address. */
export interface Receiver {
  /**
   * Takes precedence: if it is set, its name is shown and the address is not.
   */
  account?: Account;
  address?: string;
  /**
   * Shown under the account or address, labelled with the name from the trade's
   * extraFieldDescription. An empty one adds no line.
   */
  extraField?: string;
}

interface Props {
  type: FlowType;
  trade: TradeData;
  account: Account;
  /**
   * Without it the received amount has no note below.
   */
  receiver?: Receiver;
  transactionId?: string;
}

/**
 * Each entry holds the label and then the tooltip's text. The undefined for dex leaves its label
 * without a tooltip.
 */
const RATES = {
  fixed: ['TR_EXCHANGE_FIXED', 'TR_EXCHANGE_FIXED_OFFERS_INFO'],
  float: ['TR_EXCHANGE_FLOAT', 'TR_EXCHANGE_FLOAT_OFFERS_INFO'],
  dex: ['TR_EXCHANGE_DEX', undefined],
} as const;

/**
 * Adds the type of an account that isn't 'normal': for 'legacy' the label is followed by " ·
 * legacy". This tells apart accounts whose labels are alike.
 */
export const AccountName = ({ account }: { account: Account }) => (
  <span className={shared.ellipsis}>
    <AccountLabeling account={account} />
    {account.accountType !== 'normal' && ` · ${account.accountType}`}
  </span>
);

const ReceiverLines = ({ receiver, extraName }: { receiver: Receiver; extraName?: string }) => {
  const { account, address, extraField } = receiver;
  return (
    <>
      {account ? <AccountName account={account} /> : <Monospace>{address}</Monospace>}
      {extraField && (
        <span>
          {extraName}: <Monospace>{extraField}</Monospace>
        </span>
      )}
    </>
  );
};

/**
 * The note may be false as well as undefined, since callers pass conditions such as isExchange &&
 * …; in both cases its line is left out.
 */
const Row = ({ label, note, children }: { label: MessageId; note?: ReactNode; children: ReactNode }) => (
  <div className={styles.row}>
    <div className={shared.caption}>
      <Translation id={label} />
    </div>
    <div className={cx(shared.row, styles.value)}>{children}</div>
    {note && <div className={cx(shared.muted, styles.note)}>{note}</div>}
  </div>
);

/**
 * Shows the id cut to the card's width, with the full text as its title. The button copies the
 * full id too.
 */
const CoinmarketTransactionId = ({ transactionId }: { transactionId: string }) => {
  const copy = useCopyToClipboard();
  return (
    <div className={cx(styles.section, styles.id)}>
      <div className={shared.caption}>
        <Translation id="TR_BUY_TRANS_ID" />
      </div>
      <div className={shared.ellipsis} title={transactionId}>
        {transactionId}
      </div>
      <Button variant="tertiary" onClick={() => copy(transactionId)}>
        <Translation id="TR_COPY_TO_CLIPBOARD_TX_ID" />
      </Button>
    </div>
  );
};

/** What a chosen offer or a trade is about. */
export const TradeSummary = ({ type, trade, account, receiver, transactionId }: Props) => {
  // Labels differ by flow, and paidBy isn't among the texts of each one. The check with 'in'
  // further down both hides that row where it is absent and lets the type checker accept the
  // access.
  const { texts } = TRADE_FLOWS[type];
  const { from, to } = getSides(type, trade);
  // The provider may be undefined, when the store has no match for the trade's exchange. The
  // section on the rate waits for it, so no kind of rate is claimed before the provider is known.
  const { provider } = useProvider(type, trade.exchange);
  const isExchange = type === 'exchange';
  // A dex trade never counts as fixed, even if its provider has isFixedRate. An exchange that
  // isn't fixed gets "≈" before the received amount, as that may still change.
  const isFixed = provider?.isFixedRate && !trade.isDex;
  // isDex is asked first. With isFixedRate true, a trade with isDex reads as 'dex' and one without
  // as 'fixed'; with isFixedRate false and no isDex it is 'float'.
  const [rate, rateInfo] = RATES[trade.isDex ? 'dex' : isFixed ? 'fixed' : 'float'];

  return (
    <Card noPadding data-test="@trade/summary">
      {!isExchange && (
        <div className={cx(styles.section, styles.heading)}>
          <CoinLogo symbol={account.symbol} size={20} />
          <AccountName account={account} />
        </div>
      )}
      <div className={styles.section}>
        <Row label={texts.from} note={isExchange && <AccountName account={account} />}>
          {isExchange && <CoinLogo symbol={account.symbol} size={16} />}
          <FormattedTradeAmount {...from} />
        </Row>
        <Row
          label={texts.to}
          note={
            receiver && <ReceiverLines receiver={receiver} extraName={trade.extraFieldDescription?.name} />
          }
        >
          {isExchange && <PartnerCoinIcon ticker={to.currency} size={16} />}
          {isExchange && !isFixed && '≈ '}
          <FormattedTradeAmount {...to} />
        </Row>
      </div>
      {isExchange && provider && (
        <div className={cx(styles.section, styles.rate)}>
          <Translation id={rate} />
          {rateInfo && <QuestionTooltip tooltip={rateInfo} />}
        </div>
      )}
      <div className={styles.section}>
        <Row label={texts.provider}>
          <CoinmarketProviderInfo type={type} exchange={trade.exchange} />
        </Row>
        {'paidBy' in texts && (
          <Row label={texts.paidBy}>
            <CoinmarketPaymentType method={trade.paymentMethod} />
          </Row>
        )}
      </div>
      {transactionId && <CoinmarketTransactionId transactionId={transactionId} />}
    </Card>
  );
};
