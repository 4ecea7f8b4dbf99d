import { Button, Card, H1, P } from '@orvel/components';
import { useState } from 'react';
import { addAmounts, formatAmount } from './amounts.ts';
import { getWalletDevice, type Session, type SessionActions } from './createSession.ts';
import { Pay } from './Pay.tsx';
import { Receive } from './Receive.tsx';
import { Transactions } from './Transactions.tsx';
import styles from './Wallet.module.css';

interface Props {
  session: Session;
  wallet: NonNullable<Session['wallet']>;
  actions: SessionActions;
}

/** The accounts, and one of them with all that can be done with it. */
export const Wallet = ({ session, wallet, actions }: Props) => {
  const [selected, setSelected] = useState(0);
  const [panel, setPanel] = useState<'receive' | 'pay'>();
  const { accounts } = wallet;
  const account = accounts[selected]!;
  const canAct = getWalletDevice(session) !== undefined && session.server === 'ready' && !session.task;
  const Panel = panel === 'pay' ? Pay : Receive;
  return (
    <div className={styles.wallet}>
      <Card className={styles.side}>
        <P size="tiny">All accounts</P>
        <div className={styles.total}>
          {formatAmount(addAmounts(accounts.map(({ availableBalance }) => availableBalance)))}
        </div>
        <ul className={styles.accounts}>
          {accounts.map(({ name, path, availableBalance }, index) => (
            <li key={path}>
              <button
                type="button"
                className={styles.account}
                aria-current={index === selected}
                disabled={session.task !== undefined}
                onClick={() => {
                  setSelected(index);
                  setPanel(undefined);
                }}
              >
                <span>{name}</span>
                <span className={styles.balance}>{formatAmount(availableBalance)}</span>
              </button>
            </li>
          ))}
        </ul>
        <Button variant="tertiary" icon="EJECT" isDisabled={!!session.task} onClick={actions.closeWallet}>
          Close wallet
        </Button>
      </Card>

      <div className={styles.details}>
        <Card largePadding className={styles.summary}>
          <div>
            <P size="small" className={styles.name}>
              {account.name}
            </P>
            <H1 noMargin className={styles.amount}>
              {formatAmount(account.availableBalance)} <span>REGTEST</span>
            </H1>
          </div>
          <div className={styles.buttons}>
            <Button
              variant="secondary"
              icon="RECEIVE"
              isDisabled={!canAct}
              aria-expanded={panel === 'receive'}
              onClick={() => setPanel('receive')}
            >
              Receive
            </Button>
            <Button
              icon="SEND"
              isDisabled={!canAct || account.availableBalance === '0'}
              aria-expanded={panel === 'pay'}
              onClick={() => setPanel('pay')}
            >
              Send
            </Button>
          </div>
        </Card>
        {panel && (
          <Card largePadding>
            <Panel
              key={panel + account.path}
              {...{ account, session, actions, canAct }}
              onClose={() => setPanel(undefined)}
            />
          </Card>
        )}
        <Card largePadding>
          <Transactions account={account} />
        </Card>
      </div>
    </div>
  );
};
