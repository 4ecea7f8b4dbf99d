import type { BrenikConnectClient, MethodCall } from '@orvel/connect';
import type { Place } from '../actions/device/walletCalls.ts';

/** The calls during which nothing else may use a device, and what the user leaves to end each before its time. */
const DEVICE_CALLS: { [Method in keyof BrenikConnectClient]?: Place | 'nothing' } = {
  getFeatures: 'nothing',
  getDeviceState: 'wallet',
  getAddress: 'page',
  ethereumGetAddress: 'page',
  rippleGetAddress: 'page',
  applySettings: 'page',
  changePin: 'page',
  cipherKeyValue: 'wallet',
  pushTransaction: 'nothing',
  ethereumSignTransaction: 'page',
  signTransaction: 'page',
  rippleSignTransaction: 'page',
  backupDevice: 'nothing',
  recoveryDevice: 'nothing',
  resetDevice: 'nothing',
  wipeDevice: 'page',
  signMessage: 'page',
  verifyMessage: 'page',
  ethereumSignMessage: 'page',
  ethereumVerifyMessage: 'page',
};

interface Callbacks {
  setLock(isLocked: boolean): void;
  /** Called with each call that has to be cancelled when the user leaves this place. */
  follow(call: Promise<unknown>, place: Place): void;
}

/** The client with calls that hold the device lock until they end, in whatever way. */
export const lockDeviceCalls = (
  connect: BrenikConnectClient,
  { setLock, follow }: Callbacks,
): BrenikConnectClient => {
  const lock = (method: string, place: Place | 'nothing'): MethodCall => {
    const call = connect[method as keyof BrenikConnectClient] as MethodCall;
    const callLocked: MethodCall = async (params) => {
      setLock(true);
      try {
        return await call(params);
      } finally {
        setLock(false);
      }
    };
    return (params) => {
      const response = callLocked(params);
      if (place !== 'nothing') follow(response, place);
      return response;
    };
  };
  const locked = Object.entries(DEVICE_CALLS).map(([method, place]) => [method, lock(method, place)]);
  return { ...connect, ...Object.fromEntries(locked) };
};
