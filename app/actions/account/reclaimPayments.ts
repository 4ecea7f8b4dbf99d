import type { AccountTransaction } from '@orvel/connect';
import type { AccountIdentity } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { isChanged } from '../../utils/isChanged.ts';
import { isSamePayment } from '../../utils/send/isSamePayment.ts';
import { reviewPayments } from '../../utils/send/reviewPayments.ts';
import { markFailedEthereumTx } from '../../utils/transaction/markFailedEthereumTx.ts';
import type { Thunk } from '../Thunk.ts';
import { updateAccount } from './accountActions.ts';

/** What a form pays to whom. Its rates and fees also change by themselves. */
const listPaid = (values: unknown) =>
  (values as SendFormValues).outputs.map((output) =>
    output.type === 'payment' ? [output.address, output.amount, output.token] : [output.dataHex],
  );

/** Whether a payment has been made by another one with its coins or its number, such as a fee bump. */
const isReplaced = (payment: RecentPayment, rows: readonly AccountTransaction[]) => {
  const rival = reviewPayments([payment], rows).lost[0]?.rival;
  return !!rival && isSamePayment(rival, payment.tx);
};

/**
 * Follows payments again that were told as lost, and that a server lists all the same: others have brought them back, or
 * what has taken their place. A draft that still pays the same would pay it twice.
 */
export const reclaimPayments =
  (identity: AccountIdentity, rows: readonly AccountTransaction[]): Thunk =>
  (dispatch, getState) => {
    const { accounts, send } = getState().wallet;
    const account = findAccount(identity, accounts);
    const paid = rows.filter((row) => markFailedEthereumTx(row).type !== 'failed');
    const isListed = ({ tx }: RecentPayment) => paid.some(({ txid }) => txid === tx.txid);
    const back = account?.lost?.filter((payment) => isListed(payment) || isReplaced(payment, paid));
    if (!account || !back?.length) return;
    const { key, lost, recent = [] } = account;
    const news = back.filter(({ tx }) => !recent.some((other) => other.tx.txid === tx.txid));
    dispatch(
      updateAccount({
        ...account,
        lost: lost?.filter((payment) => !back.includes(payment)),
        recent: [...news, ...recent],
      }),
    );
    for (const { tx } of back.filter(isListed)) dispatch({ type: '@send/payment-taken', txid: tx.txid });
    const draft = send.drafts[key];
    if (
      draft &&
      news.some((payment) => payment.draft && !isChanged(listPaid(draft), listPaid(payment.draft)))
    )
      dispatch({ type: '@send/remove-draft', key });
  };
