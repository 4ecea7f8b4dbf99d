import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { Decimal } from '../amount/Decimal.ts';
import { networkAmountToBaseUnits } from '../amount/formatNetworkAmount.ts';
import { isTxPending } from '../transaction/txStatus.ts';

/** What an Ethereum account can pay with now, in wei: nodes don't count what is still on its way to it. */
export const getSpendableEther = (
  { balance, availableBalance, symbol }: Pick<Account, 'balance' | 'availableBalance' | 'symbol'>,
  transactions: readonly WalletTransaction[],
): string => {
  const incoming = transactions
    .filter((tx) => isTxPending(tx) && tx.type === 'recv')
    .map(({ amount }) => networkAmountToBaseUnits(amount, symbol));
  const left = new Decimal(availableBalance).minus(Decimal.sum(0, ...incoming));
  return Decimal.max(Decimal.min(left, balance), 0).toFixed();
};
