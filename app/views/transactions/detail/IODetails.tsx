/*
 * Lists where a transaction's money came from and where it went, inputs above outputs with an
 * arrow between. Both lists go through Entries, and whether a symbol is passed decides if amounts
 * stand beside the addresses.
 */
import { Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { FormattedCryptoAmount } from '../../../components/common/FormattedCryptoAmount.tsx';
import { HiddenPlaceholder } from '../../../components/common/HiddenPlaceholder.tsx';
import { Monospace } from '../../../components/common/Monospace.tsx';
import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import styles from './IODetails.module.css';

interface EntriesProps {
  title: MessageId;
  /**
   * Outputs use this type too, as vin and vout entries are drawn alike.
   */
  entries: WalletTransaction['details']['vin'];
  /** Without it no amounts are shown. */
  symbol?: string;
}

/**
 * The index n is the React key and must be unique within one list. An entry without a value shows
 * its addresses alone, while the string "0" counts as a value and is drawn. Several addresses of
 * one entry are joined by spaces.
 */
const Entries = ({ title, entries, symbol }: EntriesProps) => (
  <div>
    <h4 className={styles.title}>
      <Translation id={title} />
    </h4>
    {entries.map(({ n, value, addresses }) => (
      <div key={n} className={styles.entry}>
        {symbol && value && (
          <span className={styles.amount}>
            <FormattedCryptoAmount value={value} symbol={symbol} /> •
          </span>
        )}
        <HiddenPlaceholder className={styles.addresses}>
          <Monospace>{addresses?.join(' ')}</Monospace>
        </HiddenPlaceholder>
      </div>
    ))}
  </div>
);

/**
 * On ethereum the inputs get no symbol and so show addresses only; the outputs keep their amounts
 * on every network.
 */
export const IODetails = ({
  tx: { details, symbol },
  network,
}: {
  tx: WalletTransaction;
  network: NetworkEntry;
}) => (
  <div className={styles.flow}>
    <Entries
      title="TR_INPUTS"
      entries={details.vin}
      symbol={network.networkType === 'ethereum' ? undefined : symbol}
    />
    <Icon icon="ARROW_DOWN" size={16} />
    <Entries title="TR_OUTPUTS" entries={details.vout} symbol={symbol} />
  </div>
);
