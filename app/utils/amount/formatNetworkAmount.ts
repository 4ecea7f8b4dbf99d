import { getNetwork } from '../network/getNetwork.ts';
import { amountToBaseUnits, formatAmount } from './formatAmount.ts';

/** Base units in the network's unit. The amount of an unknown network stays as it is. */
export const formatNetworkAmount = (amount: string, symbol: string, withSymbol = false): string => {
  const network = getNetwork(symbol);
  if (!network) return amount;
  const formatted = formatAmount(amount, network.decimals);
  return withSymbol ? `${formatted} ${symbol.toUpperCase()}` : formatted;
};

/** The way back; nothing typed is "0". */
export const networkAmountToBaseUnits = (amount: string | null | undefined, symbol: string): string => {
  if (!amount) return '0';
  const network = getNetwork(symbol);
  return network ? amountToBaseUnits(amount, network.decimals) : amount;
};
