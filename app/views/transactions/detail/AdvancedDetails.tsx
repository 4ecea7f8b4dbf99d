/*
 * Shows the details of a transaction in tabs and offers only those that suit it. A table pairs
 * each tab with its content and a test of the props; the component filters it, finds the chosen
 * tab and hands all its props on to that content.
 */
import type { MessageId } from '@orvel/content';
import { useState } from 'react';
import {
  WalletLayoutNavigation,
  WalletLayoutNavLink,
} from '../../../components/account/WalletLayoutNavigation.tsx';
import { TorAwareLink } from '../../../components/common/TorAwareLink.tsx';
import { TransactionItem } from '../../../components/transactions/TransactionItem.tsx';
import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import type { NetworkEntry } from '../../../tables/NETWORKS.ts';
import { getAccountKey } from '../../../utils/account/accountIdentity.ts';
import styles from './AdvancedDetails.module.css';
import { AmountDetails } from './AmountDetails.tsx';
import { IODetails } from './IODetails.tsx';

export type DetailTab = 'amount' | 'io' | 'chained';

interface Props {
  tx: WalletTransaction;
  network: NetworkEntry;
  chainedTxs: readonly WalletTransaction[];
  explorerUrl: string;
  defaultTab?: DetailTab;
}

/**
 * Each row is a link to the explorer as a whole, so the actions inside it are turned off. The
 * account key is built from the transaction's own fields, as the props carry no account.
 */
const ChainedTxs = ({ chainedTxs, explorerUrl }: Props) =>
  chainedTxs.map((tx) => (
    <TorAwareLink key={tx.txid} variant="nostyle" href={explorerUrl + tx.txid} className={styles.chained}>
      <TransactionItem
        transaction={tx}
        accountKey={getAccountKey(tx.descriptor, tx.symbol, tx.deviceState)}
        isPending
        isActionDisabled
      />
    </TorAwareLink>
  ));

/**
 * The order here is the order on the screen. The first tab has to be one that is offered for every
 * transaction, because it is the fallback when the wanted one is not there.
 */
const TABS = [
  { key: 'amount', title: 'TR_TX_TAB_AMOUNT', Content: AmountDetails, isOffered: () => true },
  {
    key: 'io',
    title: 'TR_INPUTS_OUTPUTS',
    Content: IODetails,
    isOffered: ({ network }) => network.networkType !== 'ripple',
  },
  {
    key: 'chained',
    title: 'TR_CHAINED_TXS',
    Content: ChainedTxs,
    isOffered: ({ chainedTxs }) => chainedTxs.length > 0,
  },
] satisfies { key: DetailTab; title: MessageId; Content: unknown; isOffered(props: Props): boolean }[];

export const AdvancedDetails = (props: Props) => {
  // `defaultTab` counts on the first render only; after that the user's choice holds.
  const [wanted, setWanted] = useState(props.defaultTab);
  const tabs = TABS.filter(({ isOffered }) => isOffered(props));
  // The choice is looked up among the offered tabs on each render. If "chained" is open and its
  // last transaction goes away, the amounts appear instead, and the choice is kept should the tab
  // return.
  const shown = tabs.find(({ key }) => key === wanted) ?? tabs[0]!;
  return (
    <div>
      <WalletLayoutNavigation>
        {tabs.map(({ key, title }) => (
          <WalletLayoutNavLink
            key={key}
            title={title}
            active={key === shown.key}
            onClick={() => setWanted(key)}
          />
        ))}
      </WalletLayoutNavigation>
      <div className={styles.content}>
        <shown.Content {...props} />
      </div>
    </div>
  );
};
