import { H3, Icon, type IconName, P } from '@orvel/components';
import { formatAmount } from './amounts.ts';
import type { Account } from './createSession.ts';
import styles from './Transactions.module.css';

type Transaction = NonNullable<Account['history']['transactions']>[number];

const KINDS: Record<Transaction['type'], { icon: IconName; text: string; sign: string }> = {
  recv: { icon: 'RECEIVE', text: 'Received', sign: '+' },
  sent: { icon: 'SEND', text: 'Sent', sign: '−' },
  self: { icon: 'REFRESH', text: 'Sent to yourself', sign: '−' },
  unknown: { icon: 'QUESTION', text: 'Unknown', sign: '' },
};

const time = new Intl.DateTimeFormat('en', { dateStyle: 'medium', timeStyle: 'short' });

/** Transactions without a block have no height, or one that isn't positive. */
const isMined = ({ blockHeight = 0 }: Transaction) => blockHeight > 0;

export const Transactions = ({ account }: { account: Account }) => {
  const { transactions = [] } = account.history;
  return (
    <section>
      <H3 aria-level={2}>Last transactions</H3>
      {transactions.length === 0 ? (
        <P size="small" className={styles.empty}>
          Nothing has arrived here yet. Choose “Receive” to get an address that somebody can pay to. If you
          expected coins, look at the other accounts, or close the wallet and check your passphrase.
        </P>
      ) : (
        <ul className={styles.list}>
          {transactions.slice(0, 8).map((transaction) => {
            const { type, txid, totalSpent, blockTime } = transaction;
            const { icon, text, sign } = KINDS[type];
            return (
              <li key={txid}>
                <Icon icon={icon} size={16} color={type === 'recv' ? 'var(--TYPE_GREEN)' : undefined} />
                <div>
                  <div className={styles.kind}>{text}</div>
                  <div className={styles.time}>
                    {isMined(transaction) && blockTime
                      ? time.format(blockTime * 1000)
                      : 'Waiting for a block'}
                  </div>
                </div>
                <span className={styles.amount}>
                  {sign}
                  {formatAmount(totalSpent)}
                </span>
              </li>
            );
          })}
        </ul>
      )}
    </section>
  );
};
