import type { Method } from '../conversation.ts';
import { getAddress } from './bitcoin/getAddress.ts';
import { getPublicKey } from './bitcoin/getPublicKey.ts';
import { signTx } from './bitcoin/signTx.ts';

/** The methods that use the wallet's keys, by request type. */
export const signingMethods: Record<string, Method> = {
  GetAddress: getAddress,
  GetPublicKey: getPublicKey,
  SignTx: signTx,
};
