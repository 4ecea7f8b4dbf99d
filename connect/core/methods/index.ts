import { ERRORS } from '../../constants/index.ts';
import type { CallMessage, MethodName } from '../../message/index.ts';
import type { AbstractMethod } from '../AbstractMethod.ts';
import { ApplyFlags } from './ApplyFlags.ts';
import { ApplySettings } from './ApplySettings.ts';
import { BackupDevice } from './BackupDevice.ts';
import { blockchainMethods } from './blockchain/index.ts';
import { ChangePin } from './ChangePin.ts';
import { CipherKeyValue } from './CipherKeyValue.ts';
import { ComposeTransaction } from './ComposeTransaction.ts';
import { CustomMessage } from './CustomMessage.ts';
import { DebugLinkDecision } from './DebugLinkDecision.ts';
import { DebugLinkGetState } from './DebugLinkGetState.ts';
import { FirmwareUpdate } from './FirmwareUpdate.ts';
import { GetAccountInfo } from './GetAccountInfo.ts';
import { GetAddress } from './GetAddress.ts';
import { GetCoinInfo } from './GetCoinInfo.ts';
import { GetDeviceState } from './GetDeviceState.ts';
import { GetFeatures } from './GetFeatures.ts';
import { GetPublicKey } from './GetPublicKey.ts';
import { GetSettings } from './GetSettings.ts';
import { LoadDevice } from './LoadDevice.ts';
import { RebootToBootloader } from './RebootToBootloader.ts';
import { RecoveryDevice } from './RecoveryDevice.ts';
import { RequestLogin } from './RequestLogin.ts';
import { ResetDevice } from './ResetDevice.ts';
import { SignMessage } from './SignMessage.ts';
import { SignTransaction } from './SignTransaction.ts';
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
  changePin: ChangePin,
  cipherKeyValue: CipherKeyValue,
  composeTransaction: ComposeTransaction,
  customMessage: CustomMessage,
  debugLinkDecision: DebugLinkDecision,
  debugLinkGetState: DebugLinkGetState,
  firmwareUpdate: FirmwareUpdate,
  getAccountInfo: GetAccountInfo,
  getAddress: GetAddress,
  getCoinInfo: GetCoinInfo,
  getDeviceState: GetDeviceState,
  getFeatures: GetFeatures,
  getPublicKey: GetPublicKey,
  getSettings: GetSettings,
  loadDevice: LoadDevice,
  rebootToBootloader: RebootToBootloader,
  recoveryDevice: RecoveryDevice,
  requestLogin: RequestLogin,
  resetDevice: ResetDevice,
  signMessage: SignMessage,
  signTransaction: SignTransaction,
  verifyMessage: VerifyMessage,
  wipeDevice: WipeDevice,
} satisfies Partial<Record<MethodName, MethodClass>>;

export const find = (message: CallMessage): AbstractMethod => {
  if (!message.payload) throw ERRORS.TypedError('Method_InvalidParameter', 'Message payload not found');
  const { method } = message.payload;
  if (!method || typeof method !== 'string') {
    throw ERRORS.TypedError('Method_InvalidParameter', 'Message method is not set');
  }
  if (!Object.hasOwn(methodClasses, method)) {
    throw ERRORS.TypedError('Method_InvalidParameter', `Method ${method} not found`);
  }
  const Method: MethodClass = methodClasses[method as keyof typeof methodClasses];
  return new Method(message);
};
