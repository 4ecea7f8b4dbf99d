/**
 * Starts graph.worker.ts as a module worker; each call makes another one.
 */
export const createGraphWorker = () =>
  new Worker(new URL('./graph.worker.ts', import.meta.url), { type: 'module' });
