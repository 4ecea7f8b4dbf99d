type Listener = (...values: unknown[]) => unknown;

const listeners = new Map<string, Listener[]>();
const handlers = new Map<string, Listener>();

/** The main process's side of the page's channels. */
export const ipc = {
  /** Listens to a channel's messages. */
  on(channel: string, listener: Listener): void {
    listeners.set(channel, [...(listeners.get(channel) ?? []), listener]);
  },

  /** Answers a channel's requests. */
  handle(channel: string, handler: Listener): void {
    handlers.set(channel, handler);
  },

  receive(channel: string, values: unknown[]): void {
    for (const listener of listeners.get(channel) ?? []) listener(...values);
  },

  async answer(channel: string, values: unknown[]): Promise<unknown> {
    const handler = handlers.get(channel);
    if (!handler) throw new Error(`No handler for "${channel}"`);
    return handler(...values);
  },
};
