import { CustomError } from '../CustomError.ts';
import { MESSAGES, RESPONSES, type WorkerMessage } from '../messages.ts';
import type { Connection, Connector } from './Connector.ts';
import type { WorkerCommon } from './WorkerCommon.ts';

/** How a worker serves one type of request. */
export interface Handler {
  type: string;
  // biome-ignore lint/suspicious/noExplicitAny: each handler knows the payload of its own request
  answer: (payload: any) => unknown;
}

/** A worker's message handler: each request is answered exactly once, whatever happens to it. */
export const serveRequests = <T extends Connection>(
  common: WorkerCommon,
  connector: Connector<T>,
  handlers: Record<string, Handler>,
): ((message?: WorkerMessage) => void) => {
  const served: Record<string, Handler> = {
    [MESSAGES.CONNECT]: { type: RESPONSES.CONNECT, answer: () => connector.get().then(() => true) },
    ...handlers,
  };

  const answer = async ({ id, type, payload }: WorkerMessage): Promise<void> => {
    try {
      if (!Object.hasOwn(served, type)) throw new CustomError('worker_unknown_request', `+${type}`);
      const handler = served[type]!;
      common.response({ id, type: handler.type, payload: await handler.answer(payload) });
    } catch (error) {
      common.errorHandler({ id, error });
    }
  };

  return (message) => {
    if (!message) return;
    common.debug('onmessage', message);
    switch (message.type) {
      case MESSAGES.HANDSHAKE:
        common.setSettings({ worker: 'unknown', ...message.settings! });
        break;
      case MESSAGES.DISCONNECT:
        // Answered first: who hears of the end may end the worker.
        common.response({ id: message.id, type: RESPONSES.DISCONNECTED, payload: true });
        connector.close();
        break;
      case 'terminate':
        connector.close();
        connector.cleanup();
        break;
      default:
        void answer(message);
    }
  };
};
