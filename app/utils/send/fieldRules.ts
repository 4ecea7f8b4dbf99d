/*
 * Checks what is typed into the fields of a send form, one function for each kind of field,
 * without changing any state. The order of the tests matters: empty text is told apart first, then
 * text that is no number, and only then are bounds compared, since a comparison with NaN is false
 * and would let it through. Amounts are checked against limits that getAmountLimits works out from
 * the account beforehand, for the coin or for one token.
 */
import type { TokenInfo } from '@orvel/connect';
import type { MessageId } from '@orvel/content';
import type { Account } from '../../state/wallet/Account.ts';
import type { FormFeeInfo } from '../../state/wallet/FeesState.ts';
import type { ComposeState } from '../../state/wallet/SendState.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { formatAmount } from '../amount/formatAmount.ts';
import { GWEI_DECIMALS } from '../transaction/ethereumFields.ts';
import { toChecksumAddress } from '../validation/ethereumAddress.ts';
import { hasValidDecimals, isHexString, isIntegerString, toPlainNumber } from '../validation/numbers.ts';
import { getAddressType, validateAddress } from '../validation/validateAddress.ts';
import { findAccountToken } from './singleOutput.ts';

// Each gives the message of the first rule that a field's text breaks.

type Problem = MessageId | undefined;

export const FIAT_DECIMALS = 2;
/**
 * Two digits make a byte, so this is 80 bytes.
 */
const MAX_OP_RETURN_DIGITS = 160;
/**
 * Compared with the length of the whole text, in which a 0x counts for two.
 */
const MAX_ETHEREUM_DATA_DIGITS = 16384;
/**
 * One below the largest number of 32 bits, and itself still allowed.
 */
const MAX_LOCKTIME = 0xfffffffe;
/**
 * The largest number of 32 bits.
 */
const MAX_DESTINATION_TAG = 0xffffffff;

/** How the addresses began that these coins once shared with Bitcoin. */
const FORMER_PREFIXES: Record<string, string> = { ltc: '3', bch: '1' };

export const checkAddress = (
  address: string,
  { symbol, networkType, descriptor }: Account,
  lacksTaproot = false,
  /** The contract of the token that is sent. Tokens that are sent to their own contract are lost. */
  token?: string | null,
): Problem => {
  if (!address) return 'RECIPIENT_IS_NOT_SET';
  const type = getAddressType(address, symbol);
  if (!type) {
    // Only an address that fails for its own coin gets here. For coins without a former prefix the
    // comparison is with undefined, so they get the general message.
    const isFormer = address[0] === FORMER_PREFIXES[symbol] && validateAddress(address, 'btc');
    return isFormer ? 'RECIPIENT_FORMAT_DEPRECATED' : 'RECIPIENT_IS_NOT_VALID';
  }
  // Case is ignored, as the same contract may be written with or without its checksum's capitals.
  // This stands before the checksum test, so the graver problem is the one told.
  if (token && address.toLowerCase() === token.toLowerCase()) return 'RECIPIENT_IS_NOT_VALID';
  if (type === 'p2tr' && lacksTaproot) return 'RECIPIENT_REQUIRES_UPDATE';
  // In one case only: a Litecoin address of the old kind may begin with "LTC1" too.
  if (networkType === 'bitcoin' && /^(BC|TB|T?LTC)1[^a-z]+$/.test(address)) {
    return 'RECIPIENT_FORMAT_UPPERCASE';
  }
  // The match is exact: an address all in lower case is refused too if its checksum has capitals.
  if (networkType === 'ethereum' && address !== toChecksumAddress(address))
    return 'RECIPIENT_FORMAT_CHECKSUM';
  if (networkType === 'ripple' && address === descriptor) return 'RECIPIENT_CANNOT_SEND_TO_MYSELF';
  return undefined;
};

/** In the unit of the coin or the token. */
export interface AmountLimits {
  /**
   * Set only when a token is sent and the account has it.
   */
  token?: TokenInfo;
  decimals: number;
  available: string;
  dust?: string;
  /** Of an XRP account, with its reserve. */
  balance?: string;
  reserve?: string;
}

export const getAmountLimits = (
  { account, network, feeInfo }: ComposeState,
  contract?: string | null,
): AmountLimits => {
  if (contract) {
    const token = findAccountToken(account.tokens, contract);
    // A token that the account lacks has nothing available, so every amount above zero is too
    // much. The coin's decimals merely fill the field. Tokens get no dust limit or balance.
    return { token, decimals: (token ?? network).decimals, available: token?.balance ?? '0' };
  }
  const { decimals } = network;
  const format = (amount: string | number) => formatAmount(amount, decimals);
  return {
    decimals,
    available: format(account.availableBalance),
    dust: feeInfo.dustLimit ? format(feeInfo.dustLimit) : undefined,
    ...(account.networkType === 'ripple' && {
      balance: format(account.balance),
      reserve: format(account.misc.reserve),
    }),
  };
};

/** @param hasData a call of a contract may carry no value */
export const checkAmount = (text: string, limits: AmountLimits, hasData = false): Problem => {
  const { decimals, available, dust, balance } = limits;
  if (!text) return 'AMOUNT_IS_NOT_SET';
  const amount = new Decimal(text);
  if (amount.isNaN()) return 'AMOUNT_IS_NOT_NUMBER';
  // Zero passes only with data, and a negative amount never does.
  if (amount.lt(0) || (amount.isZero() && !hasData)) return 'AMOUNT_IS_TOO_LOW';
  // The limit itself is refused as well: with dust at 0.00000546, exactly that much is still too
  // little.
  if (dust && amount.lte(dust)) return 'AMOUNT_IS_BELOW_DUST';
  // With a balance of 50 of which 40 are available, 45 is held back by the reserve, while 50 or
  // more is simply not there. Without a balance in the limits, the second message is the only one.
  if (amount.gt(available))
    return balance && amount.lt(balance) ? 'AMOUNT_IS_MORE_THAN_RESERVE' : 'AMOUNT_IS_NOT_ENOUGH';
  const plain = toPlainNumber(text);
  // Something that can't be divided gets its own message, before the general test of decimals
  // would refuse it.
  if (decimals === 0 && !isIntegerString(plain)) return 'AMOUNT_IS_NOT_INTEGER';
  return hasValidDecimals(plain, decimals) ? undefined : 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS';
};

/**
 * Unlike in checkAmount, zero passes here, and nothing is compared with what the account holds.
 * Only the first comma is replaced: "1,50" is read as 1.50, and "1,505" has one decimal too many.
 */
export const checkFiat = (text: string): Problem => {
  if (!text) return 'AMOUNT_IS_NOT_SET';
  // A comma counts as the decimal point.
  const plain = toPlainNumber(text.replace(',', '.'));
  const amount = new Decimal(plain);
  if (amount.isNaN()) return 'AMOUNT_IS_NOT_NUMBER';
  if (amount.lt(0)) return 'AMOUNT_IS_TOO_LOW';
  return hasValidDecimals(plain, FIAT_DECIMALS) ? undefined : 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS';
};

/**
 * The length is counted in characters of the text, not in bytes, and may equal the maximum.
 */
const checkHex = (text: string, maxLength: number, prefix?: string): Problem => {
  if (!text) return 'DATA_NOT_SET';
  if (!isHexString(text, prefix)) return 'DATA_NOT_VALID_HEX';
  return text.length > maxLength ? 'DATA_HEX_TOO_BIG' : undefined;
};

/** Of other characters a receiver could only guess the bytes. */
export const checkDataText = (text: string): Problem => {
  if (!text) return 'DATA_NOT_SET';
  // Control characters such as line breaks are ASCII too, and pass.
  return /^\p{ASCII}*$/u.test(text) ? undefined : 'TR_ASCII_ONLY';
};

export const checkOpReturnHex = (text: string): Problem => checkHex(text, MAX_OP_RETURN_DIGITS);

/** An odd digit means that some are missing: none is made up for it. */
export const checkEthereumHex = (text: string): Problem =>
  text.length % 2 ? 'DATA_NOT_VALID_HEX' : checkHex(text, MAX_ETHEREUM_DATA_DIGITS, '0x');

/**
 * A whole transaction has no limit to its length here, and Ethereum's is checked with its prefix.
 */
export const checkRawTx = (text: string, networkType: NetworkType): Problem =>
  text
    ? checkHex(text, Number.POSITIVE_INFINITY, networkType === 'ethereum' ? '0x' : undefined)
    : 'RAW_TX_NOT_SET';

export const checkLocktime = (text: string): Problem => {
  if (!text) return 'LOCKTIME_IS_NOT_SET';
  const time = new Decimal(text);
  if (time.isNaN()) return 'LOCKTIME_IS_NOT_NUMBER';
  // The sign is tested before the form, so -1.5 is too low, while 0.5 is no integer.
  if (time.lte(0)) return 'LOCKTIME_IS_TOO_LOW';
  if (!isIntegerString(text)) return 'LOCKTIME_IS_NOT_INTEGER';
  return time.gt(MAX_LOCKTIME) ? 'LOCKTIME_IS_TOO_BIG' : undefined;
};

export const checkDestinationTag = (text: string): Problem => {
  if (!text) return 'DESTINATION_TAG_NOT_SET';
  const tag = new Decimal(text);
  if (tag.isNaN()) return 'DESTINATION_TAG_IS_NOT_NUMBER';
  // A tag of 0 is as good as any other, so there is no message for one that is too low. A fraction
  // and a number beyond 32 bits share one message.
  return isIntegerString(text) && tag.lte(MAX_DESTINATION_TAG) ? undefined : 'DESTINATION_TAG_IS_NOT_VALID';
};

export const checkFeeLimit = (text: string, recommended: string): Problem => {
  if (!text) return 'CUSTOM_FEE_IS_NOT_SET';
  const limit = new Decimal(text);
  if (limit.isNaN()) return 'CUSTOM_FEE_IS_NOT_NUMBER';
  if (!isIntegerString(text)) return 'CUSTOM_FEE_IS_NOT_INTEGER';
  // The recommended limit itself is enough: with 21000 recommended, 21000 passes and 20999
  // doesn't. There is no upper bound.
  return limit.lt(recommended) ? 'CUSTOM_FEE_LIMIT_BELOW_RECOMMENDED' : undefined;
};

/**
 * The rate is in the unit of the form, which is gwei for Ethereum, and so are both bounds.
 */
export const checkFeeRate = (
  text: string,
  networkType: NetworkType,
  { minFee, maxFee }: FormFeeInfo,
): Problem => {
  if (!text) return 'CUSTOM_FEE_IS_NOT_SET';
  const rate = new Decimal(text);
  if (rate.isNaN()) return 'CUSTOM_FEE_IS_NOT_NUMBER';
  // Only Ethereum's rates may have a fraction, and the next test keeps it from going below one
  // wei.
  if (networkType !== 'ethereum' && !isIntegerString(text)) return 'CUSTOM_FEE_IS_NOT_INTEGER';
  if (!hasValidDecimals(toPlainNumber(text), GWEI_DECIMALS)) return 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS';
  // Both bounds are allowed: from 1 to 100, a rate of 100 passes and 101 doesn't.
  return rate.gt(maxFee) || rate.lt(minFee) ? 'CUSTOM_FEE_NOT_IN_RANGE' : undefined;
};
