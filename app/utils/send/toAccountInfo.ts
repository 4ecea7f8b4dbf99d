import type { AccountInfo, AccountTransaction } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { amountToBaseUnits } from '../amount/formatAmount.ts';
import { networkAmountToBaseUnits } from '../amount/formatNetworkAmount.ts';
import { countPending } from '../transaction/transactionPages.ts';

/** A stored account with the top of its list, as a server has told it: in base units. */
export const toAccountInfo = (account: Account, rows: readonly WalletTransaction[]): AccountInfo => {
  const { descriptor, empty, balance, availableBalance, addresses, utxo, history, misc, marker, page } =
    account;
  const toBase = (amount?: string) => amount && networkAmountToBaseUnits(amount, account.symbol);
  const toEntry = (entry: AccountTransaction['details']['vin'][number]) => ({
    ...entry,
    value: toBase(entry.value),
  });
  const top = rows.slice(0, countPending(rows) + WALLET_CONSTANTS.TXS_PER_PAGE).filter(Boolean);
  return {
    descriptor,
    empty,
    balance,
    availableBalance,
    addresses,
    utxo,
    misc,
    marker,
    page,
    tokens: account.tokens.map((token) => ({
      ...token,
      balance: token.balance && amountToBaseUnits(token.balance, token.decimals),
    })),
    history: {
      unconfirmed: 0,
      ...history,
      transactions: top.map((row) => ({
        ...row,
        type: row.type === 'failed' ? 'sent' : row.type,
        amount: toBase(row.amount)!,
        fee: toBase(row.fee)!,
        tokens: row.tokens.map((token) => ({
          ...token,
          amount: amountToBaseUnits(token.amount, token.decimals),
        })),
        details: { ...row.details, vin: row.details.vin.map(toEntry), vout: row.details.vout.map(toEntry) },
      })),
    },
  };
};
