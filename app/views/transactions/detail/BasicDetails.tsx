/*
 * Shows the head of the transaction dialog: a logo with a type badge, the state of confirmation,
 * and a list of facts below. BasicDetails hands its whole props on to Header and BitcoinFacts, so
 * the three share one Props type. Time and id are listed for every network, while further facts
 * depend on the network type or on the data that the transaction carries. Whether the transaction
 * is pending decides several texts at once, and isTxPending answers that in each place.
 */
import { CoinLogo, H3, Icon, type IconName, Tooltip } from '@orvel/components';
import { FormattedDateWithBullet, type MessageId, Translation, useTranslation } from '@orvel/content';
import type { ReactNode } from 'react';
import { HiddenPlaceholder } from '../../../components/common/HiddenPlaceholder.tsx';
import { Monospace } from '../../../components/common/Monospace.tsx';
import { TorAwareLink } from '../../../components/common/TorAwareLink.tsx';
import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import { feeUnitLabel } from '../../../utils/send/feeLevels.ts';
import { txFeeRate } from '../../../utils/transaction/txFeeRate.ts';
import { getTxHeading, getTxSubject } from '../../../utils/transaction/txHeading.ts';
import { isTxPending, txConfirmations } from '../../../utils/transaction/txStatus.ts';
import { txTypeIcon } from '../../../utils/transaction/txTypes.ts';
import styles from './BasicDetails.module.css';

interface Props {
  tx: WalletTransaction;
  network: NetworkEntry;
  /** Of the chain; 0 until a backend has told it. */
  blockHeight: number;
  /**
   * The transaction id is appended to it as it stands, so it has to end with whatever separator
   * the explorer expects.
   */
  explorerUrl: string;
}

/**
 * Pending or confirmed is told apart from the number of confirmations. With a chain height of 0 a
 * mined transaction still reads as confirmed, and the count is left out as long as it is not above
 * 0.
 */
const Header = ({ tx, blockHeight }: Props) => {
  const { type } = getTxSubject(tx);
  const confirmationsCount = txConfirmations(tx, blockHeight);
  return (
    <div className={styles.header}>
      <div className={styles.logo}>
        <CoinLogo symbol={tx.symbol} size={48} />
        <span className={styles.badge}>
          <Icon
            icon={txTypeIcon(type)}
            size={14}
            color={type === 'failed' ? 'var(--TYPE_RED)' : 'var(--TYPE_DARK_GREY)'}
          />
        </span>
      </div>
      <H3 className={styles.status}>
        <Translation {...getTxHeading(tx, false)} />
      </H3>
      <div className={styles.confirmation}>
        <span className={isTxPending(tx) ? styles.waiting : styles.done}>
          <Translation id={isTxPending(tx) ? 'TR_UNCONFIRMED_TX' : 'TR_CONFIRMED_TX'} />
        </span>
        {confirmationsCount > 0 && (
          <>
            {' • '}
            <Translation id="TR_TX_CONFIRMATIONS" values={{ confirmationsCount }} />
          </>
        )}
      </div>
    </div>
  );
};

/**
 * Returns a fragment and not a wrapping element, so that dt and dd become direct children of the
 * dl in BasicDetails.
 */
const Fact = ({ icon, title, children }: { icon: IconName; title: MessageId; children: ReactNode }) => (
  <>
    <dt>
      <Icon icon={icon} size={14} />
      <Translation id={title} />
    </dt>
    <dd>{children}</dd>
  </>
);

/**
 * Takes the decimals from the network, since txFeeRate needs them beside the transaction to work
 * out the rate.
 */
const BitcoinFacts = ({ tx, network }: Props) => {
  // Replaceable only while both hold: the transaction signals rbf and it is still pending. With
  // rbf set and a block height of -1 it reads as not final; once it is mined it is final, whatever
  // rbf says.
  const isFinal = !tx.rbf || !isTxPending(tx);
  return (
    <>
      <Fact icon="GAS" title="TR_FEE_RATE">
        {txFeeRate(tx, network.decimals)} {feeUnitLabel('bitcoin')}
      </Fact>
      <Fact icon="RBF" title="TR_RBF_STATUS">
        <span className={isFinal ? styles.done : styles.waiting}>
          <Translation id={isFinal ? 'TR_RBF_STATUS_FINAL' : 'TR_RBF_STATUS_NOT_FINAL'} />
        </span>
      </Fact>
    </>
  );
};

/**
 * Gets the fields of ethereumSpecific spread as props, so the caller must first check that the
 * object is there. Gas used has no value before the transaction is executed, and a missing or zero
 * one is replaced by the text for pending.
 */
const EthereumFacts = ({
  gasLimit,
  gasUsed,
  gasPrice,
  nonce,
}: NonNullable<WalletTransaction['ethereumSpecific']>) => (
  <>
    <Fact icon="GAS" title="TR_GAS_LIMIT">
      {gasLimit}
    </Fact>
    <Fact icon="GAS" title="TR_GAS_USED">
      {gasUsed || <Translation id="TR_BUY_STATUS_PENDING" />}
    </Fact>
    <Fact icon="GAS" title="TR_GAS_PRICE">
      {gasPrice} {feeUnitLabel('ethereum')}
    </Fact>
    <Fact icon="SORT" title="TR_NONCE">
      {nonce}
    </Fact>
  </>
);

export const BasicDetails = (props: Props) => {
  const { tx, network, explorerUrl } = props;
  // Fetched as a plain string because aria-label cannot take a Translation element. The tooltip
  // shows the same words, so what is read out and what is seen agree.
  const openInExplorer = useTranslation().translationString('TR_OPEN_IN_BLOCK_EXPLORER');
  // The bitcoin facts hang on the network type, the ethereum ones on the presence of their data; a
  // network with neither shows just time and id. Block time counts seconds and is multiplied by
  // 1000 for the date, and a missing one gives the text for an unknown time.
  return (
    <div className={styles.box}>
      <Header {...props} />
      <dl className={styles.facts}>
        <Fact icon="CALENDAR" title={isTxPending(tx) ? 'TR_FIRST_SEEN' : 'TR_MINED_TIME'}>
          {tx.blockTime ? (
            <FormattedDateWithBullet value={tx.blockTime * 1000} timeLightColor />
          ) : (
            <Translation id="TR_UNKNOWN_CONFIRMATION_TIME" />
          )}
        </Fact>
        <Fact icon="TRANSFER" title="TR_TXID">
          <HiddenPlaceholder className={styles.txid}>
            <Monospace>{tx.txid}</Monospace>
          </HiddenPlaceholder>
          <Tooltip cursor="pointer" content={openInExplorer}>
            <TorAwareLink
              variant="nostyle"
              href={explorerUrl + tx.txid}
              aria-label={openInExplorer}
              className={styles.link}
            >
              <Icon icon="EXTERNAL_LINK" size={14} color="var(--TYPE_DARK_GREY)" />
            </TorAwareLink>
          </Tooltip>
        </Fact>
        {network.networkType === 'bitcoin' && <BitcoinFacts {...props} />}
        {tx.ethereumSpecific && <EthereumFacts {...tx.ethereumSpecific} />}
      </dl>
    </div>
  );
};
