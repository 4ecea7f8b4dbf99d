import { Lowlevel, WebUsb } from '@orvel/transport';

const startWorker = () =>
  new SharedWorker(new URL('./sharedConnectionWorker.ts', import.meta.url), { type: 'module' });

/** A transport that reaches devices without the daemon. */
export const WebUsbPlugin = () =>
  new Lowlevel(new WebUsb(), typeof SharedWorker === 'undefined' ? undefined : startWorker);
