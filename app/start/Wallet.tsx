/*
 * Lists the accounts of the open wallet and shows the selected one with its balance, transactions
 * and the forms to receive and pay. The selection is local; accounts and the running task come
 * from the session, so new balances appear without losing it.
 */
import { Button, Card, H1, P } from '@orvel/components';
import { useState } from 'react';
import { formatAmount } from './amounts.ts';
import type { Account, Actions, Session } from './createSession.ts';
import { Pay } from './Pay.tsx';
import { Receive } from './Receive.tsx';
import { Transactions } from './Transactions.tsx';
import styles from './Wallet.module.css';

interface Props {
  session: Session;
  accounts: Account[];
  actions: Actions;
}

/** The accounts, and one of them with all that can be done with it. */
export const Wallet = ({ session: { devices, server, task }, accounts, actions }: Props) => {
  // An index into accounts, which must not be empty. The right column is keyed by the account's
  // path, so selecting another account discards an address or payment left from the previous one.
  const [selected, setSelected] = useState(0);
  const account = accounts[selected]!;
  // Receiving and paying need a device, the chain server and no other task in progress.
  const canAct = devices.length > 0 && server === 'ready' && !task;
  return (
    <div className={styles.wallet}>
      <div className={styles.column}>
        <Card className={styles.accounts}>
          {accounts.map(({ name, availableBalance }, i) => (
            <button
              key={name}
              type="button"
              aria-current={i === selected}
              disabled={!!task}
              onClick={() => setSelected(i)}
            >
              {name} <span>{formatAmount(availableBalance)}</span>
            </button>
          ))}
          <Button variant="tertiary" icon="EJECT" isDisabled={!!task} onClick={actions.closeWallet}>
            Close wallet
          </Button>
        </Card>
        <Transactions account={account} />
      </div>
      <div key={account.path} className={styles.column}>
        <Card>
          <P size="small">{account.name}</P>
          <H1 noMargin>{formatAmount(account.availableBalance)} REGTEST</H1>
        </Card>
        <Receive {...{ account, actions, canAct }} />
        <Pay {...{ account, actions, canAct }} isPaying={task === 'pay'} />
      </div>
    </div>
  );
};
