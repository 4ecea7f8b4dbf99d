import type { TokenInfo } from '@orvel/connect';
import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type { ComposeState, FailedTx, PrecomposedTx, SendFormValues } from '../../state/wallet/SendState.ts';
import { getTokenSymbol } from '../account/tokenSymbol.ts';
import { Decimal } from '../amount/Decimal.ts';
import { amountToBaseUnits, formatAmount } from '../amount/formatAmount.ts';
import { GWEI_DECIMALS } from '../transaction/ethereumFields.ts';
import { isIntegerString } from '../validation/numbers.ts';

/** The one payment of an Ethereum or XRP transaction. */
export interface SingleOutput {
  /** Empty while the user has named none. */
  address: string;
  /** In base units; absent for all that there is. */
  amount?: string;
  token?: TokenInfo;
  decimals: number;
}

export const NOT_ENOUGH: FailedTx = {
  type: 'error',
  error: 'AMOUNT_IS_NOT_ENOUGH',
  errorMessage: { id: 'AMOUNT_IS_NOT_ENOUGH' },
};

/** The network has tried the payment, and it came to nothing but its fee. */
export const FAILS_ON_CHAIN: FailedTx = {
  type: 'error',
  error: 'PAYMENT_FAILS_ON_CHAIN',
  errorMessage: { id: 'PAYMENT_FAILS_ON_CHAIN' },
};

/** The server estimates no payment at all. Only the user may know what this one takes. */
export const LACKS_GAS_LIMIT: FailedTx = {
  type: 'error',
  error: 'PAYMENT_LACKS_GAS_LIMIT',
  errorMessage: { id: 'PAYMENT_LACKS_GAS_LIMIT' },
};

export const findAccountToken = (
  tokens: TokenInfo[] | undefined,
  address?: string | null,
): TokenInfo | undefined =>
  address ? tokens?.find((token) => token.address.toLowerCase() === address.toLowerCase()) : undefined;

export const singleOutputRequest = (
  { outputs: [output], setMaxOutputId }: SendFormValues,
  { account, network }: Pick<ComposeState, 'account' | 'network'>,
): SingleOutput | undefined => {
  if (output?.type !== 'payment') return undefined;
  const token = findAccountToken(account.tokens, output.token);
  // Its amount would be paid in the coin.
  if (output.token && !token) return undefined;
  const request = {
    address: output.address,
    token: token && { ...token, symbol: getTokenSymbol(token, account) },
    decimals: (token ?? network).decimals,
  };
  if (typeof setMaxOutputId === 'number') return request;
  const amount = amountToBaseUnits(output.amount, request.decimals);
  return isIntegerString(amount) ? { ...request, amount } : undefined;
};

export const getTokenBalance = ({ balance = '0', decimals }: TokenInfo): string =>
  amountToBaseUnits(balance, decimals);

const calculateMax = (balance: string, fee: string) =>
  Decimal.max(new Decimal(balance).minus(fee), 0).toFixed();
const calculateTotal = (amount: string, fee: string) => new Decimal(amount).plus(fee).toFixed();
/** Also when one of them is no number. */
const exceeds = (amount: string, limit: string) => !new Decimal(amount).lte(limit);

const toResult = (
  output: SingleOutput,
  amount: string,
  costs: { totalSpent: string; fee: string; feePerByte: string; feeLimit?: string },
): PrecomposedTx => {
  const { address, token, decimals } = output;
  const max = output.amount === undefined ? formatAmount(amount, decimals) : undefined;
  const result = { ...costs, max, token, bytes: 0 };
  if (!address) return { ...result, type: 'nonfinal' };
  const outputs = [{ address, amount, script_type: 'PAYTOADDRESS' as const }];
  return { ...result, type: 'final', transaction: { inputs: [], outputs, outputsPermutation: [0] } };
};

export const precomposeEthereumLevel = (
  { availableBalance, symbol }: ComposeState['account'],
  output: SingleOutput,
  { feePerUnit, feeLimit }: FormFeeLevel,
): PrecomposedTx => {
  const { token } = output;
  const fee = new Decimal(feePerUnit)
    .shiftedBy(GWEI_DECIMALS)
    .times(feeLimit || 0)
    .toFixed();
  const costs = { fee, feePerByte: feePerUnit, feeLimit };
  if (!token) {
    const amount = output.amount ?? calculateMax(availableBalance, fee);
    const totalSpent = calculateTotal(amount, fee);
    return exceeds(totalSpent, availableBalance)
      ? NOT_ENOUGH
      : toResult(output, amount, { ...costs, totalSpent });
  }
  if (exceeds(fee, availableBalance)) {
    const id = 'AMOUNT_NOT_ENOUGH_CURRENCY_FEE';
    return { type: 'error', error: id, errorMessage: { id, values: { symbol: symbol.toUpperCase() } } };
  }
  const balance = getTokenBalance(token);
  const amount = output.amount ?? balance;
  if (balance === '0' || exceeds(amount, balance)) return NOT_ENOUGH;
  return toResult(output, amount, { ...costs, totalSpent: amount });
};

/** @param reserve what a receiver that isn't on the ledger yet has to get at least */
export const precomposeRippleLevel = (
  { availableBalance }: ComposeState['account'],
  output: SingleOutput,
  { feePerUnit: fee }: FormFeeLevel,
  reserve?: string,
): PrecomposedTx => {
  const amount = output.amount ?? calculateMax(availableBalance, fee);
  const totalSpent = calculateTotal(amount, fee);
  if (exceeds(totalSpent, availableBalance)) return NOT_ENOUGH;
  if (reserve && exceeds(reserve, amount)) {
    const id = 'AMOUNT_IS_LESS_THAN_RESERVE';
    const values = { reserve: formatAmount(reserve, output.decimals) };
    return { type: 'error', error: id, errorMessage: { id, values } };
  }
  return toResult(output, amount, { totalSpent, fee, feePerByte: fee });
};
