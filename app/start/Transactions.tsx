/*
 * Lists the first eight transactions of an account, or a hint when it has none.
 */
import { Card, H3, P } from '@orvel/components';
import { formatAmount } from './amounts.ts';
import type { Account } from './createSession.ts';
import styles from './Panel.module.css';

const KINDS = { recv: 'Received', sent: 'Sent', self: 'Sent to yourself', unknown: 'Unknown' };
/**
 * Money sent to oneself counts as spent, hence the minus.
 */
const SIGNS = { recv: '+', sent: '−', self: '−', unknown: '' };

/**
 * A transaction without a block height counts as height 0 and, like any height that isn't
 * positive, reads “Waiting for a block”.
 */
export const Transactions = ({ account }: { account: Account }) => (
  <Card className={styles.panel}>
    <H3 aria-level={2}>Last transactions</H3>
    {!account.history.transactions?.length && (
      <P size="small">Nothing has arrived here yet. If you expected coins, check your passphrase.</P>
    )}
    <ul>
      {account.history.transactions?.slice(0, 8).map(({ txid, type, totalSpent, blockHeight = 0 }) => (
        <li key={txid}>
          {KINDS[type]} <small>{blockHeight > 0 ? `In block ${blockHeight}` : 'Waiting for a block'}</small>
          {SIGNS[type] + formatAmount(totalSpent)}
        </li>
      ))}
    </ul>
  </Card>
);
