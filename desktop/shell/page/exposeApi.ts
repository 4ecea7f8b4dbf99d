/** What the page's object offers; each method is bound to one channel. */
export interface PageApi {
  name: string;
  /** The only origin that gets the object. */
  origin: string;
  /** Channels that the page may subscribe to. */
  events: readonly string[];
  /** Events that are kept for a page that isn't listening yet. */
  keptEvents: readonly string[];
  /** Method names with the channels to which they send. */
  messages: Readonly<Record<string, string>>;
  /** Method names with the channels that answer them. */
  requests: Readonly<Record<string, string>>;
}

/**
 * Runs in the page's own world before its scripts. It reaches the main process only by document events, which
 * `guardPage` takes over in a world of its own and checks: the page gains nothing by sending such events itself.
 */
export const exposeApi = ({ name, origin, events, keptEvents, messages, requests }: PageApi): void => {
  if (window !== window.top || location.origin !== origin) return;
  type Callback = (...values: unknown[]) => void;
  const callbacks = new Map<string, { callback: Callback; once: boolean }[]>();
  const kept = new Map<string, unknown[][]>();
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
  let nextId = 1;

  const post = (message: unknown) =>
    document.dispatchEvent(new CustomEvent('orvel-request', { detail: JSON.stringify(message) }));

  const deliver = (channel: string, values: unknown[]) => {
    const subscribed = callbacks.get(channel);
    if (!subscribed && keptEvents.includes(channel)) {
      kept.set(channel, [...(kept.get(channel) ?? []), values]);
      return;
    }
    callbacks.set(
      channel,
      (subscribed ?? []).filter(({ once }) => !once),
    );
    for (const { callback } of subscribed ?? [])
      try {
        callback(...values);
      } catch (error) {
        reportError(error);
      }
  };

  document.addEventListener('orvel-answer', (event) => {
    const { id, channel, values, error } = JSON.parse((event as CustomEvent<string>).detail);
    if (channel) {
      deliver(channel, values);
      return;
    }
    const request = waiting.get(id);
    waiting.delete(id);
    if (error === undefined) request?.resolve(values[0]);
    else request?.reject(new Error(error));
  });

  const subscribe = (channel: string, callback: Callback, once: boolean) => {
    if (!events.includes(channel)) return;
    callbacks.set(channel, [...(callbacks.get(channel) ?? []), { callback, once }]);
    const early = kept.get(channel) ?? [];
    kept.delete(channel);
    for (const values of early) queueMicrotask(() => deliver(channel, values));
  };

  const api = {
    on: (channel: string, callback: Callback) => subscribe(channel, callback, false),
    once: (channel: string, callback: Callback) => subscribe(channel, callback, true),
    removeAllListeners: (channel: string) => {
      if (events.includes(channel)) callbacks.set(channel, []);
    },
    ...Object.fromEntries(
      Object.entries(messages).map(([method, channel]) => [
        method,
        (...values: unknown[]) => {
          post({ type: 'message', channel, values });
        },
      ]),
    ),
    ...Object.fromEntries(
      Object.entries(requests).map(([method, channel]) => [
        method,
        (...values: unknown[]) =>
          new Promise((resolve, reject) => {
            const id = nextId++;
            waiting.set(id, { resolve, reject });
            post({ type: 'request', id, channel, values });
          }),
      ]),
    ),
  };
  Object.defineProperty(window, name, { value: Object.freeze(api), enumerable: true });
};
