import { address } from '@orvel/utxo';
import { BITCOIN_FORMATS } from '../../tables/BITCOIN_FORMATS.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';

/** Bytes of the scripts behind the longest of the usual addresses. */
const LONGEST_SCRIPT = { segwit: 34, legacy: 25 };

/**
 * The most that can be paid to a provider's address of any kind, given the most that the placeholder can get. A longer
 * address makes a longer transaction.
 */
export const leaveRoomForAddress = (
  max: string,
  feePerByte: string,
  symbol: NetworkSymbol,
  placeholder?: string,
): string => {
  const format = BITCOIN_FORMATS[symbol];
  if (!format || !placeholder) return max;
  const longest = format.bech32 ? LONGEST_SCRIPT.segwit : LONGEST_SCRIPT.legacy;
  const bytes = longest - address.toOutputScript(placeholder, format).length;
  const rest = new Decimal(max).minus(
    formatNetworkAmount(new Decimal(feePerByte).times(bytes).toFixed(0), symbol),
  );
  return rest.gt(0) ? rest.toFixed() : max;
};
