/*
 * Holds the optional coin and text that narrow an account search.
 */
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';

export interface AccountSearchState {
  coinFilter?: NetworkSymbol;
  searchString?: string;
}
