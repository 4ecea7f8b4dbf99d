import type { AppDevice } from '../../state/AppDevice.ts';

type Identity = Pick<AppDevice, 'id' | 'instance' | 'features'>;

/** Whether both are records of one wallet. */
export const isSameInstance = (a?: Identity, b?: Identity): boolean =>
  !!a?.features && !!b?.features && !!b.id && a.id === b.id && a.instance === b.instance;
