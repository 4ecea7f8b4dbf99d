/** Starts a worker that speaks with indexers. */
export const TallymoorWorker = (): Worker =>
  new Worker(new URL('./workers/tallymoor/index.ts', import.meta.url), { type: 'module' });

/** Starts a worker that speaks with servers of the XRP Ledger. */
export const RippleWorker = (): Worker =>
  new Worker(new URL('./workers/ripple/index.ts', import.meta.url), { type: 'module' });
