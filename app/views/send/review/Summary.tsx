/*
 * Sums up the payment beside the device's questions: the amount, the account, and facts such as
 * the fee rate, broadcasting and RBF. The facts come from the composed transaction and the props,
 * while the fees in the store serve only to estimate the time of delivery. It keeps no state; the
 * button for the details calls back to the dialog, which swaps the list for them.
 */
import { Button, CoinLogo, Icon, type IconName } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { FormattedCryptoAmount } from '../../../components/common/FormattedCryptoAmount.tsx';
import { AccountLabeling } from '../../../components/labeling/AccountLabeling.tsx';
import { Duration } from '../../../components/send/Duration.tsx';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { ComposeState, TxToSign } from '../../../state/wallet/SendState.ts';
import type { NetworkType } from '../../../tables/NETWORKS.ts';
import { Decimal } from '../../../utils/amount/Decimal.ts';
import { feeUnitLabel, getSecondsToBlock } from '../../../utils/send/feeLevels.ts';
import { isRbfAvailable } from '../../../utils/send/formValues.ts';
import { getSentAmount } from '../../../utils/send/getSentAmount.ts';
import styles from './ReviewTransaction.module.css';

interface Props extends Pick<ComposeState, 'account' | 'network'> {
  tx: TxToSign;
  broadcast: boolean;
  /** The network gets it only when its lock time has come. */
  isLocked: boolean;
  detailsOpen: boolean;
  onDetailsClick(): void;
}

/**
 * The rate means something different on each kind of network. As a `Record`, this must get an
 * entry when a kind is added.
 */
const RATE_LABELS: Record<NetworkType, MessageId> = {
  bitcoin: 'TR_FEE_RATE',
  ethereum: 'TR_GAS_PRICE',
  ripple: 'TR_TX_FEE',
};

/**
 * Gives a `dt` and a `dd`, so it belongs inside a `dl`.
 */
const Fact = ({ icon, label, children }: { icon: IconName; label: MessageId; children: ReactNode }) => (
  <div className={styles.fact}>
    <dt>
      <Icon icon={icon} size={12} />
      <Translation id={label} />
    </dt>
    <dd>{children}</dd>
  </div>
);

/**
 * A missing `isOn` reads as off.
 */
const OnOff = ({ isOn }: { isOn?: boolean }) => (
  <span className={isOn ? styles.on : styles.off}>
    <Translation id={isOn ? 'TR_ON' : 'TR_OFF'} />
  </span>
);

export const Summary = ({
  tx,
  account,
  network,
  broadcast,
  isLocked,
  detailsOpen,
  onDetailsClick,
}: Props) => {
  const { symbol, networkType } = account;
  const fees = useSelector(({ wallet }) => wallet.fees[symbol]);
  // The level is recognised by its rate. A custom rate that equals none of them leaves `level`
  // undefined, and then no time of delivery is shown. The store may also have no fees for the coin
  // yet.
  const level = fees?.levels.find(({ feePerUnit }) => feePerUnit === tx.feePerByte);
  // A replacement's rate is its fee divided by its size, and may have many decimals.
  const rate =
    networkType === 'bitcoin' ? new Decimal(tx.feePerByte).decimalPlaces(3).toFixed() : tx.feePerByte;
  // Only a payment that goes out at once can be given a time. With a lock time, or with
  // broadcasting off, the wait does not depend on the fee alone.
  const leavesNow = networkType === 'bitcoin' && broadcast && !isLocked;
  // Zero stands for no estimate, and the row for the delivery is left out.
  const delivery = leavesNow && fees && level ? getSecondsToBlock(fees, level) : 0;
  // The rate is rounded for Bitcoin: a fee of 1000 for 141 bytes is 7.09219… and reads 7.092. A
  // transaction without inputs gets no button for the details.
  return (
    <div className={styles.summary}>
      <div className={styles.logo}>
        <CoinLogo symbol={symbol} size={48} />
        <Icon icon="SEND" size={12} color="var(--TYPE_DARK_GREY)" className={styles.badge} />
      </div>
      <h1 id="review-title" className={styles.headline}>
        <Translation id={tx.prevTxid ? 'TR_REPLACE_TX' : 'SEND_TRANSACTION'} />
        <FormattedCryptoAmount
          disableHiddenPlaceholder
          className={styles.sent}
          {...getSentAmount(tx, symbol)}
        />
      </h1>
      <div className={styles.account}>
        <Icon icon="WALLET" size={12} />
        <span className={styles.accountName}>
          <AccountLabeling account={account} />
        </span>
      </div>
      <dl className={styles.facts}>
        {delivery > 0 && (
          <Fact icon="CLOCK" label="TR_DELIVERY">
            <Duration seconds={delivery} />
          </Fact>
        )}
        {tx.feeLimit && (
          <Fact icon="GAS" label="TR_GAS_LIMIT">
            {tx.feeLimit}
          </Fact>
        )}
        <Fact icon="GAS" label={RATE_LABELS[networkType]}>
          {rate} {feeUnitLabel(networkType)}
        </Fact>
        <Fact icon="BROADCAST" label="BROADCAST">
          <OnOff isOn={broadcast} />
        </Fact>
        {isRbfAvailable(network) && (
          <Fact icon="RBF" label="RBF">
            <OnOff isOn={tx.rbf} />
          </Fact>
        )}
      </dl>
      {tx.transaction.inputs.length > 0 && (
        <Button
          variant="tertiary"
          isWhite
          alignIcon="right"
          icon={detailsOpen ? 'CROSS' : 'ARROW_RIGHT'}
          className={styles.detailsButton}
          aria-expanded={detailsOpen}
          onClick={onDetailsClick}
        >
          <Translation id="TR_TRANSACTION_DETAILS" />
        </Button>
      )}
    </div>
  );
};
