/*
 * Opens the simulated chains to other programs over one HTTP port. A POST to a coin's path changes
 * its chain or the way one server behaves, and a plain request reads the chain's state; both go
 * through `control`. A WebSocket upgrade leads to `converse`, which passes requests to the coin's
 * server and sends back replies and notices. Both sides work on the same server object, so habits
 * and faults set over HTTP shape the conversations that are already open.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';
import { listen } from '../listen.ts';
import type { ChainServer, Habits } from './ChainServer.ts';
import type { Chains, Served } from './Chains.ts';
import { type Chain, type Frame, type Line, type Payment, Refusal, type Transfer } from './chain.ts';
import { TOKENS, type TokenSymbol } from './ethereum/contracts.ts';
import { alter } from './faults.ts';
import { clock } from './History.ts';

/**
 * Refuses 0, 1.5, the text "3" and a missing body alike, so the loops over blocks get a usable
 * count.
 */
const wholeNumber = (body: unknown): number => {
  if (!Number.isInteger(body) || (body as number) < 1) throw new Refusal('A whole number above 0 is needed.');
  return body as number;
};

const worth = (body: unknown): Pick<Payment, 'amount' | 'token'> => {
  const { amount, token } = (body ?? {}) as Frame;
  // Numbers and texts both pass by way of `String`: 1500 and "1500" are the same. "0", "007" and
  // 1.5 fail, and so does a number so large that it prints with an exponent; such amounts must
  // come as text.
  if (!/^[1-9]\d*$/.test(String(amount))) {
    throw new Refusal('"amount" must be a whole number of the smallest unit.');
  }
  // `true` is short for LOC. False, empty or missing means the coin itself.
  const symbol = token === true ? 'LOC' : token || undefined;
  if (symbol && !Object.hasOwn(TOKENS, String(symbol))) {
    throw new Refusal(`"token" must be one of ${Object.keys(TOKENS).join(', ')}.`);
  }
  return { amount: String(amount), token: symbol as TokenSymbol | undefined };
};

const payment = (body: unknown): Payment => {
  const { address } = (body ?? {}) as Frame;
  if (typeof address !== 'string') throw new Refusal('"address" must be a text.');
  return { address, ...worth(body) };
};

const transfers = (body: unknown): Transfer[] => {
  if (!Array.isArray(body)) throw new Refusal('A past is a list of transfers.');
  // Other fields, such as sender or time, go through unchecked; only amount and token are replaced
  // by their checked forms.
  return body.map((entry) => ({ ...entry, ...worth(entry) }));
};

const rates = (body: unknown): Record<string, number> => {
  const entries = Object.entries((body ?? {}) as object);
  if (entries.length === 0 || entries.some(([, rate]) => typeof rate !== 'number')) {
    throw new Refusal('The rates must be a record of numbers by currency.');
  }
  return Object.fromEntries(entries);
};

/** What happens to a coin's chain, whichever of its servers is told so. */
const acts: Record<string, (chain: Chain, body: unknown) => void> = {
  mine: (chain, body) => chain.mine(wholeNumber(body)),
  pass: (chain, body) => chain.pass(wholeNumber(body)),
  replace: (chain, body) => chain.replace(wholeNumber(body)),
  pay: (chain, body) => chain.pay(payment(body)),
  // Takes "12" or a record such as {"1": "20", "6": "10"}. A bare number has no values to list and
  // is refused as empty. Whether a record makes sense is left to the chain.
  fee: (chain, body) => {
    const fees = typeof body === 'string' ? [body] : Object.values(body ?? {});
    if (fees.length === 0 || fees.some((fee) => !/^-?\d+$/.test(fee)))
      throw new Refusal(
        'The fee must be a text of digits, or a record of such texts by the number of blocks.',
      );
    chain.setFee(body as string | Record<string, string>);
  },
  rates: (chain, body) => chain.setRates(rates(body)),
  past: (chain, body) => chain.addPast(transfers(body)),
  // Checked here because a chain's `drop` may count on the hash being known, as the ledger's does.
  drop: (chain, body) => {
    if (!chain.state().pending.includes(body as string)) throw new Refusal(`${body} is not pending.`);
    chain.drop(body as string);
  },
  account: (chain, body) => {
    if (!chain.setAccount) throw new Refusal('Accounts of this coin have no settings.');
    chain.setAccount((body ?? {}) as Frame);
  },
};

/** What happens to one server. */
const serverActs: Record<string, (server: ChainServer, body: unknown) => void> = {
  serve: (server, body) => server.behave((body ?? {}) as Habits),
  heal: (server) => {
    server.faults.clear();
    server.behave({});
  },
  // A "coin" fault answers through the chain's disguise, so it must not be stored for a chain that
  // has none; `converse` relies on this.
  fault: ({ chain, faults }, body) => {
    if ((body as Frame | null)?.fault === 'coin' && !chain.disguise)
      throw new Refusal("This coin's servers don't name their coin.");
    faults.add(body);
  },
};

/**
 * An empty body gives undefined, which acts without arguments accept. Setting the encoding keeps a
 * character whole when its bytes arrive in two chunks.
 */
const readBody = async (request: IncomingMessage): Promise<unknown> => {
  let text = '';
  for await (const chunk of request.setEncoding('utf8')) text += chunk;
  try {
    return text === '' ? undefined : JSON.parse(text);
  } catch {
    throw new Refusal('The body is no JSON.');
  }
};

/**
 * "/btc/mine?x=1" gives "btc" and "mine"; doubled or trailing slashes add no parts.
 */
const split = (request: IncomingMessage): string[] =>
  (request.url ?? '').replace(/\?.*/, '').split('/').filter(Boolean);

const control = async (chains: Chains, request: IncomingMessage, response: ServerResponse): Promise<void> => {
  const answer = (status: number, body: unknown) =>
    response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));
  const [name = '', act, ...more] = split(request);
  const entry = await chains.get(name);
  if (!entry) return void answer(404, { error: `No coin "${name}" is served.` });
  const { server } = entry;
  try {
    if (request.method === 'POST') {
      // The name is tested before the body is read. Own properties only, so an inherited name such
      // as "constructor" is no act.
      const isKnown = act && (Object.hasOwn(acts, act) || Object.hasOwn(serverActs, act));
      if (!isKnown || more.length > 0) throw new Refusal(`There is no "${act}" here.`);
      const body = await readBody(request);
      // Acts on one server go to it directly, while those on the chain go through its history.
      if (Object.hasOwn(serverActs, act)) serverActs[act]!(server, body);
      else server.history.change((chain) => acts[act]!(chain, body));
    } else if (act) {
      throw new Refusal(`"${act}" must be posted.`);
    }
    answer(200, server.chain.state());
  } catch (error) {
    // A refusal is the caller's mistake and gives 400; anything else gives 500.
    answer(error instanceof Refusal ? 400 : 500, { error: (error as Error).message });
  }
};

const converse = ({ server }: Served, socket: WebSocket, stream: Socket): void => {
  const { chain, faults } = server;
  const send = (frame: Frame) => socket.send(JSON.stringify(server.trim(frame)));

  // Notices wait here, oldest first, with the time they were made, until the server's horizon has
  // reached that time.
  const notices: { time: number; frame: Frame }[] = [];
  const sendNotices = () => {
    // While the server is silent, notices stay queued and aren't lost; a later `follow` can send
    // them.
    if (server.habits.silent) return;
    while (notices[0] && notices[0].time <= server.horizon) send(notices.shift()!.frame);
    // A notice made at 5000 with the horizon at 3000 is tried again after 2001 ms. When the server
    // stands, no timer is set and sending waits for `follow` or the next notice.
    if (notices[0] && !server.habits.stands) setTimeout(sendNotices, notices[0].time - server.horizon + 1);
  };
  // Getters, so that a change of habits holds for lines that are already open.
  const line: Line = {
    get countsBlocks() {
      return server.habits.countsBlocks;
    },
    get ledgers() {
      return server.habits.ledgers;
    },
    send: (frame) => {
      notices.push({ time: clock(), frame });
      sendNotices();
    },
  };
  const follow = () => {
    if (server.habits.refuses) socket.close();
    else sendNotices();
  };
  server.listeners.add(follow);

  // Turns a thrown error into a reply, so a failed request doesn't end the conversation. Only
  // unexpected errors are logged.
  const answer = async (request: Frame): Promise<Frame> => {
    try {
      return await server.answer(request, line);
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(error);
      return chain.refuse(request, (error as Error).message);
    }
  };

  const read = async (data: RawData): Promise<void> => {
    let request: Frame | null;
    try {
      request = JSON.parse(String(data));
    } catch {
      return;
    }
    if (typeof request !== 'object' || request === null || server.habits.silent) return;
    const method = chain.methodOf(request);
    const informs = method === chain.disguise?.method;
    // Asked once for each request, before it is answered, as the fault decides whether the chain
    // hears of the request at all.
    const struck = faults.strike(method, informs);
    switch (struck?.fault) {
      case 'lost':
        // The request is carried out in full, so a payment is taken although its sender never
        // learns of it. With "close" it isn't.
        await answer(request);
        socket.close();
        return;
      case 'delay': {
        // What the answer says is as old as the request.
        const [reply] = await Promise.all([answer(request), wait(struck.ms)]);
        send(reply);
        return;
      }
      case 'alter':
        send(alter(await answer(request), struck.field.split('.'), struck.value));
        return;
      case 'silence':
        return;
      case 'reset':
        // Breaks the TCP connection beneath the WebSocket, without a closing handshake.
        stream.resetAndDestroy();
        return;
      case 'close':
        socket.close();
        return;
      case 'junk':
        socket.send('<junk>');
        return;
      case 'error':
        send(chain.refuse(request, 'The server has a fault.'));
        return;
      case 'coin':
        send(chain.disguise!.as(await answer(request)));
        return;
      default: {
        const { ms } = server.habits;
        // The wait runs beside the answer, not after it: 300 ms of delay and 100 ms of work take
        // 300 ms together.
        const [reply] = await Promise.all([answer(request), ms && wait(ms)]);
        send(reply);
      }
    }
  };

  socket.on('message', (data) => void read(data));
  // Without this the server and chain would go on calling a line that is gone.
  socket.on('close', () => {
    server.listeners.delete(follow);
    chain.leave(line);
  });
  // An error event without a listener would end the whole process.
  socket.on('error', () => socket.terminate());
};

/** Serves every coin on one port of this machine; gives the port. */
export const startServer = async (chains: Chains, port: number): Promise<number> => {
  // Attached to no server, so that `upgrade` can turn a connection away before any handshake.
  const sockets = new WebSocketServer({ noServer: true });
  const server = createServer((request, response) => void control(chains, request, response));

  const upgrade = async (request: IncomingMessage, stream: Socket, head: Buffer): Promise<void> => {
    // Set before the first await, since the stream may fail while the coin is being looked up.
    stream.on('error', () => stream.destroy());
    const [name = '', place] = split(request);
    const entry = await chains.get(name);
    // Ledger coins converse at "/name" itself, the others at "/name/websocket".
    const isRight = entry && place === (entry.coin.kind === 'ledger' ? undefined : 'websocket');
    if (!isRight || entry.server.habits.refuses || entry.server.faults.refuses())
      return void stream.destroy();
    sockets.handleUpgrade(request, stream, head, (socket) => converse(entry, socket, stream));
  };
  server.on('upgrade', (request, stream, head) => void upgrade(request, stream as Socket, head));

  return listen(server, port);
};
