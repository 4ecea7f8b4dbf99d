/*
 * Puts the transaction dialog together and decides whether its lower part shows details or the
 * form for changing the fee. The store's copy of the transaction takes precedence over the one the
 * dialog was opened with, so news from the chain reaches every part. The user's choice is kept as
 * a View, but what is drawn is derived from it together with rbfParams. Action bar and fee form
 * both change that choice through the same setter.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useMemo, useState } from 'react';
import { AppModal } from '../../../components/common/AppModal.tsx';
import type { DialogProps } from '../../../components/Screens.ts';
import { ChangeFee } from '../../../components/send/ChangeFee.tsx';
import { useSelector } from '../../../hooks/useSelector.ts';
import { getAccountTransactions } from '../../../utils/account/getAccountTransactions.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { listChainedTxs } from '../../../utils/transaction/collectChainedTxs.ts';
import { findTxById } from '../../../utils/transaction/txStatus.ts';
import { AdvancedDetails, type DetailTab } from './AdvancedDetails.tsx';
import { BasicDetails } from './BasicDetails.tsx';
import styles from './TransactionDetail.module.css';

/**
 * Each section carries its own options, so tab exists for the details only and finalize for the
 * fee form only. A change replaces the whole object, and nothing of the former view is carried
 * along.
 */
type View = { section: 'DETAILS'; tab?: DetailTab } | { section: 'CHANGE_FEE'; finalize: boolean };

interface ActionBarProps {
  view: View;
  canFinalize: boolean;
  show(view: View): void;
}

const DETAILS: View = { section: 'DETAILS' };
const REPLACE: View = { section: 'CHANGE_FEE', finalize: false };
const FINALIZE: View = { section: 'CHANGE_FEE', finalize: true };

/** In a low window its button would lie below the edge. */
const showForm = (header: HTMLElement | null) => header?.scrollIntoView();

/**
 * Drawn by the dialog only while the transaction can be replaced. As showForm is one constant
 * function, React calls it when the form's header mounts, and with null when it goes, but not on
 * each render; otherwise the page would jump back while someone types.
 */
const ActionBar = ({ view, canFinalize, show }: ActionBarProps) =>
  view.section === 'DETAILS' ? (
    <div className={styles.actions}>
      <Button variant="tertiary" onClick={() => show(REPLACE)}>
        <Translation id="TR_BUMP_FEE" />
      </Button>
      {canFinalize && (
        <Button variant="tertiary" onClick={() => show(FINALIZE)}>
          <Translation id="TR_FINALIZE_TX" />
        </Button>
      )}
    </div>
  ) : (
    <div ref={showForm} className={styles.formHeader}>
      <Button variant="tertiary" icon="ARROW_LEFT" onClick={() => show(DETAILS)}>
        <Translation id="TR_BACK" />
      </Button>
      <Translation id={view.finalize ? 'TR_FINALIZE_TX' : 'TR_REPLACE_TX'} />
    </div>
  );

/** All that is known of a transaction, and the way to replace it while it waits. */
export const TransactionDetail = ({ tx: opened, rbfForm, onCancel }: DialogProps<'transaction-detail'>) => {
  // The symbol must belong to a known network; the assertion does not check it.
  const network = getNetwork(opened.symbol)!;
  // A block may take it while it is looked at, and then there is nothing left to replace.
  const tx = useSelector(
    ({ wallet }) =>
      findTxById(opened.txid, getAccountTransactions(wallet.transactions.transactions, opened)) ?? opened,
    Object.is,
  );
  // Before the store has an entry for the chain, the height is 0 and the explorer comes from the
  // network's table.
  const { blockHeight, explorerUrl, transactions } = useSelector(({ wallet }) => ({
    blockHeight: wallet.blockchain[tx.symbol]?.blockHeight ?? 0,
    explorerUrl: (wallet.blockchain[tx.symbol] ?? network).explorer.tx,
    transactions: wallet.transactions.transactions,
  }));
  // Searches the transactions of all accounts, so it is done again only when the transaction or
  // the store's lists change.
  const chainedTxs = useMemo(() => listChainedTxs(tx, transactions), [tx, transactions]);
  // rbfForm counts for the first render only; afterwards the buttons decide.
  const [chosen, setView] = useState(rbfForm ? REPLACE : DETAILS);
  // Worked out on each render instead of resetting the state. If rbfParams vanishes while the form
  // is open, this very render already shows the details, so ChangeFee is never drawn for a
  // transaction without them.
  const view = tx.rbfParams || chosen.section === 'DETAILS' ? chosen : DETAILS;

  // Switching sections mounts AdvancedDetails anew, which lets defaultTab take effect when the fee
  // form leads to the chained transactions.
  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      heading={<Translation id="TR_TRANSACTION_DETAILS" />}
      contentPaddingSide={['16px', '32px', '32px', '32px']}
      fixedWidth={['95vw', '90vw', '755px', '755px']}
    >
      <div className={styles.content}>
        <BasicDetails tx={tx} network={network} blockHeight={blockHeight} explorerUrl={explorerUrl} />
        {tx.rbfParams && (
          <ActionBar view={view} canFinalize={network.networkType === 'bitcoin'} show={setView} />
        )}
        {view.section === 'DETAILS' ? (
          <AdvancedDetails
            tx={tx}
            network={network}
            chainedTxs={chainedTxs}
            explorerUrl={explorerUrl}
            defaultTab={view.tab}
          />
        ) : (
          <ChangeFee
            tx={tx}
            finalize={view.finalize}
            chainedTxs={chainedTxs}
            showChained={() => setView({ section: 'DETAILS', tab: 'chained' })}
          />
        )}
      </div>
    </AppModal>
  );
};
