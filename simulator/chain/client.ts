import { once } from 'node:events';
import { WebSocket } from 'ws';

// biome-ignore lint/suspicious/noExplicitAny: replies are looked at as they come
type Reply = any;

/** A bare connection to a chain, for the servers' own tests: requests by id, and what came unasked. */
export const connect = async (url: string, key: 'method' | 'command' = 'method') => {
  const socket = new WebSocket(url.replace('http', 'ws'));
  await once(socket, 'open');
  const waiting = new Map<unknown, (reply: Reply) => void>();
  const notices: Reply[] = [];
  socket.on('message', (data) => {
    const frame = JSON.parse(String(data));
    const done = waiting.get(frame.id);
    if (!done) return notices.push(frame);
    waiting.delete(frame.id);
    done(frame.data ?? frame);
  });
  let id = 0;
  return {
    notices,
    closed: new Promise((resolve) => socket.once('close', resolve)),
    ask: (name: string, params: object = {}) =>
      new Promise<Reply>((resolve) => {
        const request = key === 'method' ? { method: name, params } : { command: name, ...params };
        waiting.set(String(id), resolve);
        socket.send(JSON.stringify({ id: String(id++), ...request }));
      }),
    close: () => socket.terminate(),
  };
};
