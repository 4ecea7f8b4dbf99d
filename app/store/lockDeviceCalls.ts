import type { BrenikConnectClient, MethodCall } from '@orvel/connect';

/** The calls during which nothing else may use a device. */
export const DEVICE_LOCKING_METHODS = [
  'getFeatures',
  'getDeviceState',
  'getAddress',
  'ethereumGetAddress',
  'rippleGetAddress',
  'applySettings',
  'changePin',
  'cipherKeyValue',
  'pushTransaction',
  'ethereumSignTransaction',
  'signTransaction',
  'rippleSignTransaction',
  'backupDevice',
  'recoveryDevice',
  'resetDevice',
  'wipeDevice',
  'signMessage',
  'verifyMessage',
  'ethereumSignMessage',
  'ethereumVerifyMessage',
] as const;

/** The client with calls that hold the device lock until they end, in whatever way. */
export const lockDeviceCalls = (
  connect: BrenikConnectClient,
  setLock: (isTaken: boolean) => void,
): BrenikConnectClient => {
  const lock = (method: string): MethodCall => {
    const call = connect[method as keyof BrenikConnectClient] as MethodCall;
    return async (params) => {
      setLock(true);
      try {
        return await call(params);
      } finally {
        setLock(false);
      }
    };
  };
  const locked = Object.fromEntries(DEVICE_LOCKING_METHODS.map((method) => [method, lock(method)]));
  return { ...connect, ...locked };
};
