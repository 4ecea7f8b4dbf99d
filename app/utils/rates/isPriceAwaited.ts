import type { AppState } from '../../state/AppState.ts';
import { findCoinRates } from '../amount/findCoinRates.ts';

/** Whether the first price of a coin is still on its way. Without a backend nobody asks for it. */
export const isPriceAwaited = ({ fiat, blockchain }: AppState['wallet'], symbol: string): boolean =>
  !findCoinRates(fiat.coins, { symbol })?.current && !blockchain[symbol]?.error;
