import type { WorkerMessage } from '../messages.ts';
import { WorkerCommon } from './WorkerCommon.ts';

/** What a worker's own global object offers. */
interface WorkerScope {
  postMessage(message: WorkerMessage): void;
  onmessage: ((event: { data?: WorkerMessage }) => void) | null;
}

/** Connects a worker's program with the page that started it. */
export const start = (createWorker: (common: WorkerCommon) => (message?: WorkerMessage) => void): void => {
  const scope = globalThis as unknown as WorkerScope;
  const common = new WorkerCommon((message) => scope.postMessage(message));
  const serve = createWorker(common);
  scope.onmessage = ({ data }) => serve(data);
  common.handshake();
};
