/*
 * Lists the transactions affected by a replacement in a warning card, each with its direction,
 * date, shortened id and amount. A button in the card calls `showChained` for the details. The
 * mobile layout drops the direction icon and shortens the ids further.
 */
import { Button, Icon } from '@orvel/components';
import { FormattedDate, Translation } from '@orvel/content';
import { useLayoutSize } from '../../hooks/useLayoutSize.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import { Sign } from '../common/Sign.tsx';
import styles from './ChangeFee.module.css';
import { WarningCard } from './WarningCard.tsx';

/**
 * Keeps both ends of an id and puts an ellipsis between them. With 4 and 6, an id of 64 characters
 * becomes 11, while one of up to 10 stays whole.
 */
const shorten = (txid: string, start: number, end: number) =>
  txid.length > start + end ? `${txid.slice(0, start)}…${txid.slice(-end)}` : txid;

/** The pending transactions that go with the replaced one. */
export const AffectedTransactions = ({
  txs,
  showChained,
}: {
  /**
   * Each row is keyed by its `txid`, so an id may occur only once. A `blockTime` is in seconds,
   * and one that is zero or missing leaves out the date and its dot.
   */
  txs: WalletTransaction[];
  showChained(): void;
}) => {
  const { isMobileLayout } = useLayoutSize();
  // With nothing affected there is no card at all, not an empty warning. The hook above has to run
  // before this return, because React needs the same hooks in each render.
  if (!txs.length) return null;
  return (
    <WarningCard
      title="TR_AFFECTED_TXS"
      data-test="@send/affected-transactions"
      action={
        <Button variant="tertiary" icon="ARROW_RIGHT" alignIcon="right" onClick={showChained}>
          <Translation id="TR_SEE_DETAILS" />
        </Button>
      }
    >
      {txs.map(({ txid, type, blockTime, amount, symbol }) => (
        <div key={txid} className={styles.line}>
          {!isMobileLayout && <Icon icon={type === 'recv' ? 'RECEIVE' : 'SEND'} size={16} />}
          {!!blockTime && (
            <>
              <FormattedDate value={new Date(blockTime * 1000)} time />
              <span>•</span>
            </>
          )}
          <span className={styles.id}>{isMobileLayout ? shorten(txid, 4, 6) : shorten(txid, 8, 10)}</span>
          <span className={styles.affectedAmount}>
            <Sign value={amount} grayscale />
            <FormattedCryptoAmount value={amount} symbol={symbol} />
          </span>
        </div>
      ))}
    </WarningCard>
  );
};
