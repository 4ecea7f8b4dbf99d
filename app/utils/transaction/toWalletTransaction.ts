/*
 * Turns a backend's transaction into the wallet's record, with amounts as decimal strings in the
 * coin's or token's unit. Failure is settled first, so the formatted values are the corrected
 * ones. Details and replacement parameters are worked out from the untouched answer, whose amounts
 * are still in base units.
 */
import type { AccountTransaction } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { getAccountIdentity } from '../account/accountIdentity.ts';
import { getTokenSymbol } from '../account/tokenSymbol.ts';
import { formatAmount } from '../amount/formatAmount.ts';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';
import { formatTxDetails } from './formatTxDetails.ts';
import { getRbfParams } from './getRbfParams.ts';
import { markFailedEthereumTx } from './markFailedEthereumTx.ts';

/** The XRP Ledger counts its seconds from the year 2000. */
export const RIPPLE_EPOCH = 946_684_800;
/**
 * Gas prices arrive in wei: nine decimals turn 3500000001 into 3.500000001.
 */
const GWEI_DECIMALS = 9;

/** A backend's transaction as it is stored and shown. */
export const toWalletTransaction = (answer: AccountTransaction, account: Account): WalletTransaction => {
  const { symbol, networkType } = account;
  // Has to run before the formatting below, since it may set amounts to '0' and empty the targets.
  const transaction = markFailedEthereumTx(answer);
  const { blockTime, ethereumSpecific } = transaction;
  const format = (amount: string) => formatNetworkAmount(amount, symbol);
  // Later keys win, so the formatted fields must stand behind the spread of the raw transaction.
  return {
    ...transaction,
    ...getAccountIdentity(account),
    blockTime: networkType === 'ripple' && blockTime ? blockTime + RIPPLE_EPOCH : blockTime,
    amount: format(transaction.amount),
    fee: format(transaction.fee),
    totalSpent: format(transaction.totalSpent),
    targets: transaction.targets.map((target) =>
      typeof target.amount === 'string' ? { ...target, amount: format(target.amount) } : target,
    ),
    tokens: transaction.tokens.map((token) => ({
      ...token,
      symbol: getTokenSymbol(token, account),
      amount: formatAmount(token.amount, token.decimals),
    })),
    details: formatTxDetails(answer, symbol),
    rbfParams: getRbfParams(answer, account),
    ethereumSpecific: ethereumSpecific && {
      ...ethereumSpecific,
      gasPrice: ethereumSpecific.gasPrice && formatAmount(ethereumSpecific.gasPrice, GWEI_DECIMALS),
    },
  };
};
