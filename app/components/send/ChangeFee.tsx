/*
 * Shows the old fee of a pending transaction beside a selector for the new one, and signs the
 * replacement. ChangeFee first checks that the loaded account and the transaction belong together,
 * then mounts RbfView, which holds the form. The object from useRbfForm is the shared state: the
 * fee selector and the decreased outputs both change it and read the composed levels from it, and
 * the button signs what was composed. The old rate and the decreased outputs appear for
 * Bitcoin-type accounts only.
 */
import { Button, Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { useCanSign } from '../../hooks/useCanSign.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isSameAccount } from '../../utils/account/accountIdentity.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { feeUnitLabel } from '../../utils/send/feeLevels.ts';
import { AffectedTransactions } from './AffectedTransactions.tsx';
import { AmountWithFiat } from './AmountWithFiat.tsx';
import styles from './ChangeFee.module.css';
import { DecreasedOutputs } from './DecreasedOutputs.tsx';
import { FeeSelector } from './FeeSelector.tsx';
import { type RbfFormProps, useRbfForm } from './useRbfForm.ts';

interface Props {
  tx: WalletTransaction;
  /** The replacement can't be replaced again. */
  finalize: boolean;
  /**
   * Handed on to AffectedTransactions together with showChained.
   */
  chainedTxs: WalletTransaction[];
  showChained(): void;
  /**
   * Stands below the replace button.
   */
  children?: ReactNode;
}

/**
 * Kept apart from ChangeFee because its hooks need an account and rbfParams, and hooks can't be
 * called after an early return.
 */
const RbfView = ({ chainedTxs, showChained, children, ...props }: Props & RbfFormProps) => {
  const { tx, finalize } = props;
  const rbf = useRbfForm(props);
  const { form, account, feeInfo, composedLevels, changeFeeLevel } = rbf;
  const canSign = useCanSign(form, composedLevels);

  return (
    <div className={styles.form}>
      <div className={styles.fees}>
        <div className={styles.current}>
          <span className={styles.label}>
            <Translation id="TR_CURRENT_FEE" />
          </span>
          <span className={styles.rate}>
            {account.networkType === 'bitcoin' && `${tx.rbfParams.feeRate} ${feeUnitLabel('bitcoin')}`}
          </span>
          <AmountWithFiat value={tx.fee} symbol={tx.symbol} />
        </div>
        <FeeSelector
          {...{ form, account, feeInfo, composedLevels, changeFeeLevel }}
          showLabel
          label="TR_NEW_FEE"
        />
      </div>
      {account.networkType === 'bitcoin' && <DecreasedOutputs rbf={rbf} />}
      <AffectedTransactions txs={chainedTxs} showChained={showChained} />
      {finalize && (
        <div className={styles.card}>
          <div className={styles.line}>
            <Icon icon="INFO_ACTIVE" size={16} />
            <Translation
              id="TR_FINALIZE_TS_RBF_OFF_WARN"
              values={{
                // Wraps the part of the message that is marked as strong.
                strong: (text) => (
                  <strong key="off" className={styles.off}>
                    {text}
                  </strong>
                ),
              }}
            />
          </div>
        </div>
      )}
      <Button
        className={styles.replace}
        data-test="@send/replace-tx-button"
        isDisabled={!canSign || rbf.isLoading}
        onClick={rbf.signTransaction}
      >
        <Translation id={finalize ? 'TR_FINALIZE_TX' : 'TR_REPLACE_TX'} />
      </Button>
      {children}
    </div>
  );
};

/** Replaces a pending transaction of the selected account by one with a higher fee. */
export const ChangeFee = ({ tx, ...props }: Props) => {
  const selected = useSelector(({ wallet }) => wallet.selectedAccount);
  const account = useSelector(selectShownAccount);
  // Taken out of tx so that the check below narrows its type. It is then put back into a copy,
  // which has the non-optional rbfParams that RbfView asks for.
  const { rbfParams } = tx;
  // The selected account can change while a transaction is still shown. One that belongs to
  // another account must not be composed from this one, so nothing is rendered.
  if (selected.status !== 'loaded' || !account || !rbfParams || !isSameAccount(tx, account)) return null;
  return (
    <RbfView
      key={`${tx.txid} ${props.finalize}`}
      {...props}
      tx={{ ...tx, rbfParams }}
      account={account}
      network={selected.network}
    />
  );
};
