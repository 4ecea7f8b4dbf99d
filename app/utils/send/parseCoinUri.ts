import type { CoinProtocol } from '../../state/ProtocolState.ts';
import { Decimal } from '../amount/Decimal.ts';

/** A comma may stand for a point or for thousands: such an amount is left to the user. */
const LEADING_NUMBER = /^\s*(\d+\.?\d*|\.\d+)(e[+-]?\d+)?(?![\d.,])/i;
/** Written out, a number such as 1e9999999 would fill the page. */
const MAX_EXPONENT = 30;

const readAmount = (text: string): string | undefined => {
  const amount = new Decimal(LEADING_NUMBER.exec(text)?.[0].trim() ?? 0);
  return amount.gt(0) && amount.e !== null && Math.abs(amount.e) <= MAX_EXPONENT
    ? amount.toFixed()
    : undefined;
};

/** What a payment link asks for. */
export const parseCoinUri = (uri: string): CoinProtocol | undefined => {
  const url = URL.parse(uri.replace('://', ':'));
  if (!url?.pathname) return undefined;
  return {
    scheme: url.protocol.slice(0, -1),
    address: url.pathname,
    amount: readAmount(url.searchParams.get('amount') ?? ''),
  };
};
