import type { TokenInfo } from '@orvel/connect';
import type { MessageId } from '@orvel/content';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinmarketState, ComposedTransactionInfo } from '../../state/wallet/CoinmarketState.ts';
import type { ExchangeTrade, TradeData } from '../../state/wallet/partnerRecords.ts';
import type { ComposeState, SendFormValues } from '../../state/wallet/SendState.ts';
import { Decimal } from '../amount/Decimal.ts';
import { formatAmount } from '../amount/formatAmount.ts';
import { getBaseFee } from '../send/feeLevels.ts';
import { checkDestinationTag, checkEthereumHex, checkFeeRate } from '../send/fieldRules.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../send/SEND_FORM_DEFAULTS.ts';
import { findAccountToken } from '../send/singleOutput.ts';
import { validateAddress } from '../validation/validateAddress.ts';
import { readApproval } from './findPendingApproval.ts';
import { getAccountMark } from './getAccountMark.ts';
import { getSides, isSameAmount, isShortened } from './tradeAmounts.ts';
import { isSameCode, toSwapryTicker } from './tradeAssets.ts';
import { getTradeId } from './tradeSelectors.ts';

export type PayingType = 'sell' | 'exchange' | 'spend';

export const REFUSALS = {
  missingData: 'TR_TRADE_MISSING_DATA',
  missingFee: 'TR_TRADE_MISSING_FEE',
  coin: 'TR_TRADE_OTHER_COIN',
  amount: 'TR_TRADE_OTHER_AMOUNT',
  address: 'TR_TRADE_INVALID_ADDRESS',
  tag: 'TR_TRADE_INVALID_TAG',
  call: 'TR_TRADE_OTHER_CALL',
} as const satisfies Record<string, MessageId>;

/** `deposit()`, which takes the coin and gives the wrapped token for it. */
const DEPOSIT = '0xd0e30db0';
/** `withdraw(units)`, which gives the coin back for the wrapped token. */
const WITHDRAWAL = /^0x2e1a7d4d([0-9a-f]{64})$/i;
/** A swap may cost more by the time that it is mined. */
export const SWAP_GAS_FACTOR = 1.25;
const WEI_IN_GWEI = 1e-9;

/** Whether a swap's `dexTx` only sets what the contract may take. */
export const isApproval = ({ isDex, status, approvalType }: ExchangeTrade): boolean =>
  !!isDex && (status === 'APPROVAL_REQ' || approvalType === 'ZERO');

const isAmount = (text: string) => /^\d+(\.\d+)?$/.test(text) && new Decimal(text).gt(0);

/** A provider that rounds may ask for a little less than was typed, but no more. */
const isTypedAmount = (typed = '', asked: string) =>
  isSameAmount(typed, asked) || (isShortened(typed, asked) && new Decimal(asked).lte(typed));

const isAgreedApproval = (trade: ExchangeTrade, token?: TokenInfo) => {
  const { dexTx = {}, approvalType = 'MINIMAL', sendStringAmount = '' } = trade;
  const approval = readApproval(dexTx.data);
  if (!approval || !token || !isSameCode(dexTx.to, token.address)) return false;
  const amount = approvalType === 'ZERO' ? '0' : sendStringAmount;
  return (
    approvalType === 'INFINITE' || isTypedAmount(amount, formatAmount(String(approval.units), token.decimals))
  );
};

/** Whether a token is only given back to its own contract, for the coin behind it. */
const isAgreedUnwrapping = ({ dexTx, sendStringAmount }: ExchangeTrade, token?: TokenInfo) => {
  const units = WITHDRAWAL.exec(dexTx?.data ?? '')?.[1];
  if (!units || !token || !isSameCode(dexTx?.to, token.address)) return false;
  return isTypedAmount(sendStringAmount, formatAmount(String(BigInt(`0x${units}`)), token.decimals));
};

/** What a swap's contract does can't be told here, but what goes along with the call can. */
const isAgreedCall = (trade: ExchangeTrade, account: Account, token?: TokenInfo) => {
  const { to, value, data = '' } = trade.dexTx ?? {};
  if (account.networkType !== 'ethereum' || checkEthereumHex(data)) return false;
  if (isApproval(trade)) return !Number(value) && isAgreedApproval(trade, token);
  // A call of a token itself could give it away. To wrap the coin or to unwrap it are two that can't.
  const isWrapping = token ? isAgreedUnwrapping(trade, token) : data.toLowerCase() === DEPOSIT;
  return (
    (isWrapping || !findAccountToken(account.tokens, to)) &&
    isTypedAmount(token ? '0' : trade.sendStringAmount, value || '0')
  );
};

/** The amount that the user typed, where they typed it in what they pay. */
const getAgreedAmount = (type: PayingType, { sell, exchange }: CoinmarketState) => {
  if (type === 'exchange') return exchange.quotesRequest?.sendStringAmount;
  return type === 'sell' && sell.quotesRequest?.amountInCrypto
    ? sell.quotesRequest.cryptoStringAmount
    : undefined;
};

const getKeptFee = (
  type: PayingType,
  { composedTransactionInfo: kept }: CoinmarketState,
  { account, network, feeInfo }: ComposeState,
): ComposedTransactionInfo | undefined => {
  if (type === 'spend') return { selectedFee: 'normal' };
  if (!kept.composed || kept.owner !== getAccountMark(account)) return undefined;
  // Ethereum's least may have risen since the user typed the rate.
  const bounds = account.networkType === 'ethereum' ? { ...feeInfo, minFee: WEI_IN_GWEI } : feeInfo;
  const rate = kept.composed.feePerByte;
  // The fee may have come back with a provider's link.
  const isBroken = !!checkFeeRate(rate, account.networkType, bounds);
  if (kept.selectedFee === 'custom') return isBroken ? undefined : kept;
  // A usual level has its own rate. The form's would help when the funds are short, but not a payment that no block takes.
  return isBroken || getBaseFee(network, feeInfo).gt(rate)
    ? { ...kept, composed: { ...kept.composed, feePerByte: '' } }
    : kept;
};

/** The payment that a trade asks for, or why it must not be made. The partner's word is taken for nothing. */
export const preparePayment = (
  type: PayingType,
  trade: TradeData,
  coinmarket: CoinmarketState,
  state: ComposeState,
): SendFormValues | keyof typeof REFUSALS => {
  const { account, network } = state;
  const { amount, currency } = getSides(type, trade).from;
  const isCall = type === 'exchange' && !!trade.isDex;
  const deposit = type === 'exchange' ? trade.sendAddress : trade.destinationAddress;
  const address = isCall ? trade.dexTx?.to : deposit;
  if (!getTradeId(type, trade) || !address || !amount) return 'missingData';

  const fee = getKeptFee(type, coinmarket, state);
  if (!fee) return 'missingFee';
  const contract = type === 'exchange' ? fee.token : undefined;
  const token = findAccountToken(account.tokens, contract);
  const symbol = contract ? token?.symbol : account.symbol;
  if (!symbol || !isSameCode(currency, toSwapryTicker(symbol))) return 'coin';

  const agreed = getAgreedAmount(type, coinmarket) ?? amount;
  if (!isAmount(amount) || !new Decimal(amount).eq(agreed)) return 'amount';
  if (!validateAddress(address, account.symbol)) return 'address';
  const tag = (account.networkType === 'ripple' && trade.partnerPaymentExtraId) || '';
  if (tag && checkDestinationTag(tag)) return 'tag';
  if (isCall && !isAgreedCall(trade, account, token)) return 'call';

  const values = {
    ...SEND_FORM_DEFAULTS,
    selectedFee: fee.selectedFee,
    feePerUnit: fee.composed?.feePerByte ?? '',
  };
  const output = { ...EMPTY_PAYMENT_OUTPUT, address };
  if (isCall) {
    // Without a gas limit, also a custom level takes the estimate of this call.
    return {
      ...values,
      outputs: [{ ...output, amount: new Decimal(trade.dexTx!.value || 0).toFixed() }],
      ethereumDataHex: trade.dexTx!.data!,
      ethereumAdjustGasLimit: trade.status === 'CONFIRM' ? String(SWAP_GAS_FACTOR) : undefined,
    };
  }
  // A price that was worked out may have more decimals than the coin.
  const paid = new Decimal(amount).decimalPlaces((token ?? network).decimals, Decimal.ROUND_UP);
  return {
    ...values,
    outputs: [{ ...output, amount: paid.toFixed(), token: token?.address ?? null }],
    feeLimit: fee.composed?.feeLimit ?? '',
    rippleDestinationTag: tag,
  };
};
