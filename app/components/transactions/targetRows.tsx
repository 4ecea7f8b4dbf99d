/*
 * Draws the lines of a transaction's list of amounts: its targets, its token transfers and its
 * fee. These rows are built on the same three-part list item, which places a label, an amount and
 * a fiat value. The transaction is handed down whole, because its type decides how an address is
 * named and which sign an amount gets, while its symbol and stored rates decide the fiat value.
 * Parts that come out false or undefined are simply not drawn, so callers leave something out by
 * passing a condition.
 */
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { addToast } from '../../actions/notifications/addNotification.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { AccountMetadata } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { copyToClipboard } from '../../utils/env/copyToClipboard.ts';
import { isTestnet } from '../../utils/network/getNetwork.ts';
import { targetAmount } from '../../utils/transaction/txTargets.ts';
import { txAmountSign } from '../../utils/transaction/txTypes.ts';
import { FiatValue } from '../common/FiatValue.tsx';
import { HiddenPlaceholder } from '../common/HiddenPlaceholder.tsx';
import { Monospace } from '../common/Monospace.tsx';
import { AddressLabeling } from '../labeling/AddressLabeling.tsx';
import { MetadataLabeling } from '../labeling/MetadataLabeling.tsx';
import { SignedAmount } from './SignedAmount.tsx';
import styles from './TransactionTargets.module.css';

/**
 * Taken from the transaction's own type, so the rows follow when the shape of a target changes.
 */
type Target = WalletTransaction['targets'][number];

/**
 * TargetRow collects these as rest props and spreads them on to the address label. Without
 * accountMetadata no saved labels are found and plain addresses are shown.
 */
export interface TargetContext {
  transaction: WalletTransaction;
  accountKey: string;
  accountMetadata?: AccountMetadata;
  isActionDisabled?: boolean;
}

/**
 * The label and fiat spans are there even when empty, so a row without a fiat value keeps the same
 * elements. The amount gets no span of its own; callers style it with their own class.
 */
const Row = ({ label, amount, fiat }: Partial<Record<'label' | 'amount' | 'fiat', ReactNode>>) => (
  <li className={styles.row}>
    <span className={styles.label}>{label}</span>
    {amount}
    <span className={styles.fiat}>{fiat}</span>
  </li>
);

/** What an amount was worth at the transaction's time. */
const FiatAmount = ({
  amount,
  transaction: { symbol, rates },
}: {
  amount: string;
  /**
   * Gives both the symbol and the rates. For a testnet symbol the component returns false, which
   * React draws as nothing.
   */
  transaction: WalletTransaction;
}) => !isTestnet(symbol) && <FiatValue amount={amount} symbol={symbol} source={rates} useCustomSource />;

const TargetAddressLabel = ({
  target,
  transaction: { type },
  accountMetadata,
}: TargetContext & { target: Target }) => {
  // An own address in a received transaction doesn't stop here: with type 'recv' and
  // isAccountTarget true, the address itself is shown below.
  if (target.isAccountTarget && (type === 'sent' || type === 'self'))
    return <Translation id="TR_SENT_TO_SELF" />;
  // For other types than 'sent' the address is looked up in this account's labels, and an empty
  // label falls back to the address, as a missing one does. A target without addresses leaves the
  // placeholder empty.
  return (
    <HiddenPlaceholder className={styles.address}>
      {target.addresses?.map((address) => (
        <span key={address}>
          {type === 'sent' ? (
            <AddressLabeling address={address} />
          ) : (
            accountMetadata?.addressLabels[address] || <Monospace>{address}</Monospace>
          )}
        </span>
      ))}
    </HiddenPlaceholder>
  );
};

/** @param hasAmount false where the transaction's heading shows the amount already */
export const TargetRow = ({
  target,
  hasAmount,
  ...context
}: TargetContext & { target: Target; hasAmount: boolean }) => {
  const actions = useActions({ addToast });
  const { transaction, accountKey, accountMetadata, isActionDisabled } = context;
  const { txid, symbol } = transaction;
  // May be empty, and then neither the amount nor its fiat value is drawn. hasAmount being false
  // holds back only the coin amount; the fiat value stays.
  const amount = targetAmount(target, transaction);

  const copyAddress = () => {
    // Several addresses are joined with commas, so 'a' and 'b' are copied as 'a,b'. The result is
    // either true or the text of an error, and a text is truthy too, hence the strict comparison
    // with true below.
    const result = target.addresses ? copyToClipboard(target.addresses.join()) : 'There is nothing to copy';
    actions.addToast(result === true ? { type: 'copy-to-clipboard' } : { type: 'error', error: result });
  };

  // A saved label is found by txid and then by output index, so two outputs of one transaction are
  // labelled apart: index 1 has the default value of the txid followed by '-1'.
  return (
    <Row
      label={
        <MetadataLabeling
          payload={{
            type: 'outputLabel',
            accountKey,
            txid,
            outputIndex: target.n,
            defaultValue: `${txid}-${target.n}`,
            value: accountMetadata?.outputLabels[txid]?.[target.n],
          }}
          defaultVisibleValue={<TargetAddressLabel target={target} {...context} />}
          dropdownOptions={[
            {
              key: 'copy-address',
              label: <Translation id="TR_ADDRESS_MODAL_CLIPBOARD" />,
              callback: copyAddress,
            },
          ]}
          isDisabled={isActionDisabled}
        />
      }
      amount={
        amount &&
        hasAmount && (
          <SignedAmount
            sign={txAmountSign(transaction)}
            value={amount}
            symbol={symbol}
            className={styles.amount}
          />
        )
      }
      fiat={amount && <FiatAmount amount={amount} transaction={transaction} />}
    />
  );
};

interface TokenTransferProps extends Pick<TargetContext, 'transaction'> {
  transfer: WalletTransaction['tokens'][number];
  hasAmount: boolean;
}

/**
 * Anybody's token can tell of transfers out of the account, to an address that looks like a known one. Where the account
 * hasn't signed, only its owner's accounts are named.
 */
const TokenTransferAddressLabel = ({
  transfer: { to, type },
  transaction,
}: Pick<TokenTransferProps, 'transfer' | 'transaction'>) =>
  type === 'self' ? (
    <Translation id="TR_SENT_TO_SELF" />
  ) : (
    <HiddenPlaceholder className={styles.address}>
      {type === 'sent' ? (
        <AddressLabeling address={to} knownOnly={transaction.type === 'recv'} />
      ) : (
        <Monospace>{to}</Monospace>
      )}
    </HiddenPlaceholder>
  );

/**
 * Sign, amount and symbol come from the transfer and not from the transaction around it, whose
 * direction may differ. No fiat value is passed, so that part stays empty.
 */
export const TokenTransferRow = ({ transfer, hasAmount, transaction }: TokenTransferProps) => (
  <Row
    label={<TokenTransferAddressLabel transfer={transfer} transaction={transaction} />}
    amount={
      hasAmount && (
        <SignedAmount
          sign={txAmountSign(transfer)}
          value={transfer.amount}
          symbol={transfer.symbol}
          className={styles.amount}
        />
      )
    }
  />
);

/**
 * The sign is fixed, as a fee only ever leaves an account. It is counted in the transaction's own
 * symbol, also where the transfers are in tokens.
 */
export const FeeRow = ({ transaction }: Pick<TargetContext, 'transaction'>) => (
  <Row
    label={<Translation id="FEE" />}
    amount={
      <SignedAmount
        sign="neg"
        value={transaction.fee}
        symbol={transaction.symbol}
        className={styles.amount}
      />
    }
    fiat={<FiatAmount amount={transaction.fee} transaction={transaction} />}
  />
);
