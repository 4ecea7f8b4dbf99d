import type { TransportState } from '../../state/OrvelState.ts';

/** The page itself speaks with devices, without the daemon. */
export const isWebUsb = (transport?: TransportState): boolean => transport?.type === 'WebUsbPlugin';
