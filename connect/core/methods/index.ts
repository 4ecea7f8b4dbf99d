/*
 * Turns a call message into the object that will carry out the call: the method name in the
 * payload selects a class from one table, and the class is constructed with the message. The table
 * is checked against the union of method names, so a name without a class fails the type check,
 * while each entry keeps its own exact type for those who import the table. The blockchain methods
 * are spread in first, which means that a later entry of the same name would replace one of them.
 */
import { ERRORS } from '../../constants/index.ts';
import type { CallMessage, MethodName } from '../../message/index.ts';
import type { AbstractMethod } from '../AbstractMethod.ts';
import { ApplyFlags } from './ApplyFlags.ts';
import { ApplySettings } from './ApplySettings.ts';
import { BackupDevice } from './BackupDevice.ts';
import { BinanceGetAddress } from './binance/BinanceGetAddress.ts';
import { BinanceGetPublicKey } from './binance/BinanceGetPublicKey.ts';
import { BinanceSignTransaction } from './binance/BinanceSignTransaction.ts';
import { blockchainMethods } from './blockchain/index.ts';
import { ChangePin } from './ChangePin.ts';
import { CipherKeyValue } from './CipherKeyValue.ts';
import { ComposeTransaction } from './ComposeTransaction.ts';
import { CustomMessage } from './CustomMessage.ts';
import { CardanoGetAddress } from './cardano/CardanoGetAddress.ts';
import { CardanoGetNativeScriptHash } from './cardano/CardanoGetNativeScriptHash.ts';
import { CardanoGetPublicKey } from './cardano/CardanoGetPublicKey.ts';
import { CardanoSignTransaction } from './cardano/CardanoSignTransaction.ts';
import { DebugLinkDecision } from './DebugLinkDecision.ts';
import { DebugLinkGetState } from './DebugLinkGetState.ts';
import { EosGetPublicKey } from './eos/EosGetPublicKey.ts';
import { EosSignTransaction } from './eos/EosSignTransaction.ts';
import { EthereumGetAddress } from './ethereum/EthereumGetAddress.ts';
import { EthereumGetPublicKey } from './ethereum/EthereumGetPublicKey.ts';
import { EthereumSignMessage } from './ethereum/EthereumSignMessage.ts';
import { EthereumSignTransaction } from './ethereum/EthereumSignTransaction.ts';
import { EthereumVerifyMessage } from './ethereum/EthereumVerifyMessage.ts';
import { FirmwareUpdate } from './FirmwareUpdate.ts';
import { GetAccountInfo } from './GetAccountInfo.ts';
import { GetAddress } from './GetAddress.ts';
import { GetCoinInfo } from './GetCoinInfo.ts';
import { GetDeviceState } from './GetDeviceState.ts';
import { GetFeatures } from './GetFeatures.ts';
import { GetPublicKey } from './GetPublicKey.ts';
import { GetSettings } from './GetSettings.ts';
import { LiskDeprecated } from './LiskDeprecated.ts';
import { LoadDevice } from './LoadDevice.ts';
import { NEMGetAddress } from './nem/NEMGetAddress.ts';
import { NEMSignTransaction } from './nem/NEMSignTransaction.ts';
import { RebootToBootloader } from './RebootToBootloader.ts';
import { RecoveryDevice } from './RecoveryDevice.ts';
import { RequestLogin } from './RequestLogin.ts';
import { ResetDevice } from './ResetDevice.ts';
import { RippleGetAddress } from './ripple/RippleGetAddress.ts';
import { RippleSignTransaction } from './ripple/RippleSignTransaction.ts';
import { SignMessage } from './SignMessage.ts';
import { SignTransaction } from './SignTransaction.ts';
import { StellarGetAddress } from './stellar/StellarGetAddress.ts';
import { StellarSignTransaction } from './stellar/StellarSignTransaction.ts';
import { TezosGetAddress } from './tezos/TezosGetAddress.ts';
import { TezosGetPublicKey } from './tezos/TezosGetPublicKey.ts';
import { TezosSignTransaction } from './tezos/TezosSignTransaction.ts';
import { VerifyMessage } from './VerifyMessage.ts';
import { WipeDevice } from './WipeDevice.ts';

// biome-ignore lint/suspicious/noExplicitAny: every method has parameters of its own, checked by its constructor
type MethodClass = new (message: CallMessage<any>) => AbstractMethod<any>;

/** The API methods by the names that hosts use: the core's whole vocabulary. */
export const methodClasses = {
  ...blockchainMethods,
  applyFlags: ApplyFlags,
  applySettings: ApplySettings,
  backupDevice: BackupDevice,
  binanceGetAddress: BinanceGetAddress,
  binanceGetPublicKey: BinanceGetPublicKey,
  binanceSignTransaction: BinanceSignTransaction,
  cardanoGetAddress: CardanoGetAddress,
  cardanoGetNativeScriptHash: CardanoGetNativeScriptHash,
  cardanoGetPublicKey: CardanoGetPublicKey,
  cardanoSignTransaction: CardanoSignTransaction,
  changePin: ChangePin,
  cipherKeyValue: CipherKeyValue,
  composeTransaction: ComposeTransaction,
  customMessage: CustomMessage,
  debugLinkDecision: DebugLinkDecision,
  debugLinkGetState: DebugLinkGetState,
  eosGetPublicKey: EosGetPublicKey,
  eosSignTransaction: EosSignTransaction,
  ethereumGetAddress: EthereumGetAddress,
  ethereumGetPublicKey: EthereumGetPublicKey,
  ethereumSignMessage: EthereumSignMessage,
  ethereumSignTransaction: EthereumSignTransaction,
  ethereumVerifyMessage: EthereumVerifyMessage,
  firmwareUpdate: FirmwareUpdate,
  getAccountInfo: GetAccountInfo,
  getAddress: GetAddress,
  getCoinInfo: GetCoinInfo,
  getDeviceState: GetDeviceState,
  getFeatures: GetFeatures,
  getPublicKey: GetPublicKey,
  getSettings: GetSettings,
  liskDeprecated: LiskDeprecated,
  loadDevice: LoadDevice,
  nemGetAddress: NEMGetAddress,
  nemSignTransaction: NEMSignTransaction,
  rebootToBootloader: RebootToBootloader,
  recoveryDevice: RecoveryDevice,
  requestLogin: RequestLogin,
  resetDevice: ResetDevice,
  rippleGetAddress: RippleGetAddress,
  rippleSignTransaction: RippleSignTransaction,
  signMessage: SignMessage,
  signTransaction: SignTransaction,
  stellarGetAddress: StellarGetAddress,
  stellarSignTransaction: StellarSignTransaction,
  tezosGetAddress: TezosGetAddress,
  tezosGetPublicKey: TezosGetPublicKey,
  tezosSignTransaction: TezosSignTransaction,
  verifyMessage: VerifyMessage,
  wipeDevice: WipeDevice,
} satisfies Record<MethodName, MethodClass>;

/**
 * For a payload with the method "getCoinInfo" this returns a new GetCoinInfo, constructed but not
 * yet run. The checks build on each other and must keep their order: the name is read from the
 * payload, and the table is asked only for a name that is a non-empty string. Nothing is caught
 * here, so an error from the constructor, such as one about a wrong parameter, reaches the caller
 * in the same way as the errors below.
 */
export const find = (message: CallMessage): AbstractMethod => {
  // Without this, reading the method from a missing payload would throw a plain TypeError instead
  // of an error that names the cause.
  if (!message.payload) throw ERRORS.invalidParameter('Message payload not found');
  const { method } = message.payload;
  // The declared type says nothing about what arrives at run time. An empty string or a missing
  // name fails the first test and a number such as 5 the second, and both get the same error.
  if (!method || typeof method !== 'string') {
    throw ERRORS.invalidParameter('Message method is not set');
  }
  // Only the table's own keys count. A plain lookup would also find what objects inherit:
  // "constructor" would give Object, and "toString" a function that can't be constructed. Names
  // are case-sensitive, so "getAddress" is found and "GetAddress" is not.
  if (!Object.hasOwn(methodClasses, method)) {
    throw ERRORS.invalidParameter(`Method ${method} not found`);
  }
  // The check above doesn't narrow the string for TypeScript, so the cast relies on it and must
  // stay behind it. The annotation turns the union of all classes into one constructor that
  // accepts the message, whatever parameters the chosen class declares.
  const Method: MethodClass = methodClasses[method as keyof typeof methodClasses];
  // The constructor gets the whole message and not just the payload. Each call has an instance of
  // its own, so what a method keeps in its fields isn't shared with the next call.
  return new Method(message);
};
