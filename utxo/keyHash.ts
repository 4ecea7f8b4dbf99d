import type { Bytes } from './bytes.ts';
import { hash160, hash160blake256 } from './crypto.ts';
import { isNetworkType, type Network } from './networks.ts';

/** The hash by which a network knows a public key or a redeem script. */
export const keyHash = (data: Bytes, network: Network): Bytes =>
  isNetworkType('decred', network) ? hash160blake256(data) : hash160(data);
