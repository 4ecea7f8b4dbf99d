/*
 * Components that stand between an entry and its view, adding what the entry alone can't give.
 * Each takes the prepared props and the view, reads the state or binds actions, and renders the
 * view with more message values, an action or both. The values are merged into those already
 * there, so the message's id and its other values are kept.
 */
import { CoinLogo } from '@orvel/components';
import { Translation, type TranslationValues } from '@orvel/content';
import { acquireDevice } from '../../actions/device/acquireDevice.ts';
import { selectDevice } from '../../actions/device/selectDevice.ts';
import { closeNotification } from '../../actions/notifications/notificationActions.ts';
import { fillSendForm, PROTOCOL_TO_NETWORK, resetProtocol } from '../../actions/protocol/protocolActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { HiddenPlaceholder } from '../../components/common/HiddenPlaceholder.tsx';
import { TabularNums } from '../../components/common/TabularNums.tsx';
import { AccountLabeling } from '../../components/labeling/AccountLabeling.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { NotificationEntry } from '../../state/NotificationEntry.ts';
import { findAccountsByDescriptor } from '../../utils/account/findAccounts.ts';
import { capitalizeFirstLetter } from '../../utils/capitalizeFirstLetter.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import type { NotificationView, NotificationViewProps } from './NotificationView.tsx';
import styles from './wrappers.module.css';

export interface WrapperProps<Entry = NotificationEntry> extends NotificationViewProps<Entry> {
  View: NotificationView;
}

/**
 * Makes a new message instead of changing the one in the props; a value given here wins over one
 * of the same name.
 */
const addValues = ({ message }: NotificationViewProps, values: TranslationValues) => ({
  ...message,
  values: { ...message.values, ...values },
});

/** Offers to use a device that has been connected, until it is used. */
export const WithAction = ({ View, ...props }: WrapperProps) => {
  const actions = useActions({ selectDevice, acquireDevice });
  const { type, device, seen } = props.notification;
  const isAcquired = type === 'device-connect';
  // Comes after the hook, which has to run on every render, whether the entry is seen or not.
  if (seen) return <View {...props} />;
  const onClick = () =>
    void (isAcquired ? actions.selectDevice(device) : actions.acquireDevice(device as AppDevice));
  return <View {...props} action={{ label: isAcquired ? 'TR_SELECT_DEVICE' : 'TR_SOLVE_ISSUE', onClick }} />;
};

export const WithProvider = ({ View, ...props }: WrapperProps) => {
  const provider = useSelector(({ metadata }) => metadata.provider?.type ?? '');
  return <View {...props} message={addValues(props, { provider: capitalizeFirstLetter(provider) })} />;
};

type TransactionEntry = NotificationEntry & { type: 'tx-sent' | 'tx-received' | 'tx-confirmed' };

/** Names the transaction's account and leads there. */
export const WithTransaction = ({ View, ...props }: WrapperProps<TransactionEntry>) => {
  const actions = useActions({ selectDevice, goto });
  const { descriptor, symbol, formattedAmount, device } = props.notification;
  // The same descriptor can occur on more than one network, so the coin has to match too.
  const accounts = useSelector(({ wallet }) =>
    findAccountsByDescriptor(descriptor, wallet.accounts).filter((account) => account.symbol === symbol),
  );
  const [account] = accounts;
  const owner = useSelector(({ devices }) => account && findAccountDevice(account, devices), Object.is);

  const message = addValues(props, {
    amount: (
      <HiddenPlaceholder>
        <TabularNums>{formattedAmount}</TabularNums>
      </HiddenPlaceholder>
    ),
    account: account ? <AccountLabeling account={accounts} /> : descriptor,
  });
  // An account that isn't known leaves nowhere to go: the text shows the descriptor and there is
  // no button.
  if (!account) return <View {...props} message={message} />;

  const onClick = async () => {
    // The route names an account by coin, index and type but not by wallet, so the wallet has to
    // be selected first. With zpub at index 2 on device B, this selects B and then opens
    // /accounts#/btc/2. The entry's device is used if no owner is found.
    await actions.selectDevice(owner ?? device);
    const { index, accountType } = account;
    await actions.goto('wallet-index', { symbol, accountIndex: index, accountType });
  };
  return <View {...props} message={message} action={{ label: 'TOAST_TX_BUTTON', onClick }} />;
};

type CoinProtocolEntry = NotificationEntry & { type: 'coin-scheme-protocol' };

/** Shows what a payment link asks for, and offers it to a send form of its coin. */
export const WithCoinProtocolScheme = ({ View, ...props }: WrapperProps<CoinProtocolEntry>) => {
  const actions = useActions({ closeNotification, fillSendForm, resetProtocol });
  const { id, scheme, address, amount } = props.notification;
  const symbol = PROTOCOL_TO_NETWORK[scheme];
  // Needs a send route whose account has the link's coin: a bitcoin link isn't offered to a
  // litecoin form.
  const canFill = useSelector(
    ({ router, wallet }) =>
      router.pathname.startsWith('/accounts/send') && wallet.selectedAccount.account?.symbol === symbol,
  );
  // The amount is printed as the text it came as, and Number serves just for the test. Printed as
  // a number, 0.00000001 would read 1e-8. A missing or zero amount leaves only the scheme's name
  // in the row.
  const message = addValues(props, {
    header: (
      <span className={styles.header}>
        <Translation id="TOAST_COIN_SCHEME_PROTOCOL_HEADER" isNested />
      </span>
    ),
    body: (
      <>
        <span className={styles.row}>
          {Number(amount) > 0 && `${amount} `}
          {capitalizeFirstLetter(scheme)}
        </span>
        <span className={styles.address}>{address}</span>
      </>
    ),
  });
  return (
    <View
      {...props}
      message={message}
      icon={symbol && <CoinLogo symbol={symbol} size={20} />}
      action={
        canFill
          ? {
              label: 'TOAST_COIN_SCHEME_PROTOCOL_ACTION',
              variant: 'primary',
              position: 'bottom',
              // Closes the toast without going through onCancel, which would reset the link's data
              // that the form is about to take.
              onClick: () => {
                actions.closeNotification(id);
                actions.fillSendForm(true);
              },
            }
          : undefined
      }
      onCancel={actions.resetProtocol}
    />
  );
};
