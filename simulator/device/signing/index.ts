import type { Method } from '../conversation.ts';
import { getAddress } from './bitcoin/getAddress.ts';
import { getPublicKey } from './bitcoin/getPublicKey.ts';
import { signMessage } from './bitcoin/signMessage.ts';
import { signTx } from './bitcoin/signTx.ts';
import { verifyMessage } from './bitcoin/verifyMessage.ts';
import { ethereumGetAddress } from './ethereum/getAddress.ts';
import { ethereumGetPublicKey } from './ethereum/getPublicKey.ts';
import { ethereumSignMessage, ethereumVerifyMessage } from './ethereum/messages.ts';
import { ethereumSignTx, ethereumSignTxEIP1559 } from './ethereum/signTx.ts';
import { rippleGetAddress } from './ripple/getAddress.ts';
import { rippleSignTx } from './ripple/signTx.ts';

const onlySorn =
  (method: Method): Method =>
  (device, request) =>
    device.model === 'sorn'
      ? method(device, request)
      : device.fail('Failure_UnexpectedMessage', 'Unexpected message');

/** The methods that use the wallet's keys, by request type. */
export const signingMethods: Record<string, Method> = {
  GetAddress: getAddress,
  GetPublicKey: getPublicKey,
  SignMessage: signMessage,
  SignTx: signTx,
  VerifyMessage: verifyMessage,

  EthereumGetAddress: ethereumGetAddress,
  EthereumGetPublicKey: ethereumGetPublicKey,
  EthereumSignMessage: ethereumSignMessage,
  EthereumSignTx: ethereumSignTx,
  EthereumSignTxEIP1559: ethereumSignTxEIP1559,
  EthereumVerifyMessage: ethereumVerifyMessage,

  RippleGetAddress: onlySorn(rippleGetAddress),
  RippleSignTx: onlySorn(rippleSignTx),
};
