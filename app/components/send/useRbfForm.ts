/*
 * Prepares the state of a fee bump: the old transaction turned into form values, plus the fee
 * levels allowed for its replacement. useFormCompose composes and signs from that form, and
 * useFeeLevels handles the choice of a level and reports it back to the composer.
 */
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useFeeLevels } from '../../hooks/useFeeLevels.ts';
import { useFormCompose } from '../../hooks/useFormCompose.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { ComposeState, SendFormValues } from '../../state/wallet/SendState.ts';
import type { RbfParams, WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { rbfFeeInfo } from '../../utils/send/feeLevels.ts';
import { getRbfForm } from '../../utils/send/getRbfForm.ts';

export interface RbfFormProps extends Pick<ComposeState, 'account' | 'network'> {
  tx: WalletTransaction & { rbfParams: RbfParams };
  finalize: boolean;
}

export type RbfForm = ReturnType<typeof useRbfForm>;

/** A pending transaction as a form with raised fees. It is built once, from the account as it is then. */
export const useRbfForm = ({ tx, finalize, account, network }: RbfFormProps) => {
  // Fees for the account's coin must already be in the store.
  const { fees, transactions } = useSelector(({ wallet }) => ({
    fees: wallet.fees[account.symbol]!,
    transactions: wallet.transactions.transactions,
  }));
  // Later props don't reach this state. For another transaction the component has to be mounted
  // anew, which ChangeFee does with its key.
  const [state] = useState(() => ({
    ...getRbfForm(tx, account, transactions, finalize),
    network,
    feeInfo: rbfFeeInfo(network, fees, tx.rbfParams),
  }));
  const form = useForm<SendFormValues>({ mode: 'onChange', defaultValues: state.formValues });
  // onFeeLevelChange is taken out because it is only the link between the two hooks; callers don't
  // get it.
  const { onFeeLevelChange, ...compose } = useFormCompose({ form, state, defaultField: 'selectedFee' });
  const levels = useFeeLevels({ form, feeInfo: state.feeInfo, onChange: onFeeLevelChange, ...compose });
  return { form, ...state, ...compose, ...levels };
};
