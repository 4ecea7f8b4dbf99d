import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';

type Identity = Pick<DeviceReport, 'id' | 'path' | 'mode'>;

/** A device that runs its bootloader has no id to rely on: there the path decides. */
export const isSameDevice = (a?: Identity, b?: Identity): boolean => {
  if (!a || !b) return false;
  return a.id && a.mode !== 'bootloader' ? a.id === b.id : a.path === b.path;
};

type Instance = Pick<AppDevice, 'id' | 'instance' | 'features'>;

/** Whether both are records of one wallet. */
export const isSameInstance = (a?: Instance, b?: Instance): boolean =>
  !!a?.features && !!b?.features && !!b.id && a.id === b.id && a.instance === b.instance;
