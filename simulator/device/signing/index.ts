/*
 * Collects the handlers of the supported chains in one table, keyed by the type name of the
 * request they answer. Handlers share the Method signature, taking the device and the request and
 * giving the reply, so the table can mix chains freely. The Ripple, Cardano and Tezos entries are
 * wrapped to depend on the device's model; the others stand in the table as they are. A new
 * request type needs an entry here under its exact name, and the wrapper as well if one model
 * alone should answer it.
 */
import type { Method } from '../conversation.ts';
import { binanceGetAddress } from './binance/getAddress.ts';
import { binanceGetPublicKey } from './binance/getPublicKey.ts';
import { binanceSignTx } from './binance/signTx.ts';
import { getAddress } from './bitcoin/getAddress.ts';
import { getPublicKey } from './bitcoin/getPublicKey.ts';
import { signMessage } from './bitcoin/signMessage.ts';
import { signTx } from './bitcoin/signTx.ts';
import { verifyMessage } from './bitcoin/verifyMessage.ts';
import { cardanoGetAddress } from './cardano/getAddress.ts';
import { cardanoGetNativeScriptHash } from './cardano/getNativeScriptHash.ts';
import { cardanoGetPublicKey } from './cardano/getPublicKey.ts';
import { cardanoSignTx } from './cardano/signTx.ts';
import { cardanoSignTxInit } from './cardano/signTxInit.ts';
import { eosGetPublicKey } from './eos/getPublicKey.ts';
import { eosSignTx } from './eos/signTx.ts';
import { ethereumGetAddress } from './ethereum/getAddress.ts';
import { ethereumGetPublicKey } from './ethereum/getPublicKey.ts';
import { ethereumSignMessage } from './ethereum/signMessage.ts';
import { ethereumSignTx, ethereumSignTxEIP1559 } from './ethereum/signTx.ts';
import { ethereumVerifyMessage } from './ethereum/verifyMessage.ts';
import { nemGetAddress } from './nem/getAddress.ts';
import { nemSignTx } from './nem/signTx.ts';
import { rippleGetAddress } from './ripple/getAddress.ts';
import { rippleSignTx } from './ripple/signTx.ts';
import { stellarGetAddress } from './stellar/getAddress.ts';
import { stellarSignTx } from './stellar/signTx.ts';
import { tezosGetAddress } from './tezos/getAddress.ts';
import { tezosGetPublicKey } from './tezos/getPublicKey.ts';
import { tezosSignTx } from './tezos/signTx.ts';

/**
 * Wraps a method so that any other model refuses the request before the method runs, and so before
 * a wallet is opened or a prompt shown. The model is looked at on each request, not when the table
 * is built, since the device is known only then. The refusal has the same code and text as the one
 * ethereumSignTxEIP1559 gives on firmware that is too old.
 */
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

  BinanceGetAddress: binanceGetAddress,
  BinanceGetPublicKey: binanceGetPublicKey,
  BinanceSignTx: binanceSignTx,

  CardanoGetAddress: onlySorn(cardanoGetAddress),
  CardanoGetNativeScriptHash: onlySorn(cardanoGetNativeScriptHash),
  CardanoGetPublicKey: onlySorn(cardanoGetPublicKey),
  CardanoSignTx: onlySorn(cardanoSignTx),
  CardanoSignTxInit: onlySorn(cardanoSignTxInit),

  EosGetPublicKey: eosGetPublicKey,
  EosSignTx: eosSignTx,

  NEMGetAddress: nemGetAddress,
  NEMSignTx: nemSignTx,

  StellarGetAddress: stellarGetAddress,
  StellarSignTx: stellarSignTx,

  TezosGetAddress: onlySorn(tezosGetAddress),
  TezosGetPublicKey: onlySorn(tezosGetPublicKey),
  TezosSignTx: onlySorn(tezosSignTx),
};
