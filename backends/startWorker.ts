/*
 * Creates a worker and waits for its handshake before handing it over. The attempt ends in one of
 * three ways: the worker reports, the timer runs out, or an error or the caller abandons it.
 * Failures go through one function that stops the timer, terminates the worker and rejects the
 * promise.
 */
import { CustomError } from './CustomError.ts';
import { create } from './Deferred.ts';
import { type LinkSettings, MESSAGES, type WorkerMessage } from './messages.ts';

const START_TIMEOUT = 30_000;

/** What a worker's error event tells. */
export const runtimeError = ({ message, lineno, filename }: ErrorEvent): CustomError =>
  new CustomError(
    'worker_runtime',
    message ? `Worker runtime error: Line ${lineno} in ${filename}: ${message}` : 'Worker handshake error',
  );

/**
 * The handlers go first, so that no late event reaches an attempt that is over.
 */
export const terminate = (worker: Worker): void => {
  worker.onmessage = null;
  worker.onerror = null;
  try {
    worker.terminate();
  } catch {
    // The worker is given up either way.
  }
};

/**
 * Takes a factory or a script's address. The check for a global `Worker` gives platforms without
 * one a proper error instead of a ReferenceError.
 */
const createWorker = (source: LinkSettings['worker']): Worker => {
  let worker: Worker;
  if (typeof source === 'function') worker = source();
  else if (typeof source === 'string' && typeof Worker !== 'undefined') {
    worker = new Worker(source, { type: 'module' });
  } else throw new CustomError('worker_not_found');
  if (typeof worker?.postMessage !== 'function') throw new CustomError('worker_invalid');
  return worker;
};

export interface WorkerStart {
  promise: Promise<Worker>;
  /** Ends the attempt and its worker. */
  abandon: (error: CustomError) => void;
}

/** Starts a worker and gives it its settings as soon as it reports. */
export const startWorker = ({ worker: source, ...settings }: LinkSettings): WorkerStart => {
  const worker = createWorker(source);
  const { promise, resolve, reject } = create<Worker>(0);
  const abandon = (error: CustomError) => {
    clearTimeout(timer);
    terminate(worker);
    reject(error);
  };
  // A timeout of 0 also means the default, because of `||`.
  const timer = setTimeout(
    () => abandon(new CustomError('worker_timeout')),
    settings.timeout || START_TIMEOUT,
  );
  worker.onmessage = ({ data }: MessageEvent<WorkerMessage | undefined>) => {
    if (data?.type !== MESSAGES.HANDSHAKE) return;
    // Without this the timer would later terminate a worker that the caller already uses.
    clearTimeout(timer);
    worker.postMessage({ type: MESSAGES.HANDSHAKE, settings });
    resolve(worker);
  };
  worker.onerror = (event) => abandon(runtimeError(event));
  return { promise, abandon };
};
