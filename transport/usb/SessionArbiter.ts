import { create } from '../utils/defered.ts';

/** From the path of a device to the session that holds one of its links. */
export type Sessions = Record<string, string>;

/** An intent takes the lock, and its done message, which names the intent's id, gives it back. */
export type Intent =
  | { type: 'acquire-intent'; path: string; previous?: string | null; debug: boolean }
  | { type: 'release-intent'; session: string; debug: boolean }
  | { type: 'enumerate-intent' };
export type Done = {
  type: 'acquire-done' | 'acquire-failed' | 'release-done' | 'enumerate-done';
  intent: number;
};

export type ArbiterRequest =
  | Intent
  | Done
  | { type: 'release-onclose'; session: string }
  | { type: 'get-sessions-and-disconnect'; devices: { path: string }[] }
  | { type: 'client-closed' };

export type ArbiterReply =
  | { type: 'ok' | 'wrong-previous-session' | 'double-release' }
  | { type: 'other-session'; otherSession?: string }
  | { type: 'session-number'; number: string }
  | { type: 'path'; path: string; otherSession?: string }
  | { type: 'sessions'; normalSessions: Sessions; debugSessions: Sessions }
  /** A second reply to an intent whose lock has run out, and the reply to its done message. */
  | { type: 'timed-out' }
  /** Unasked: another acquire is taking the session's link, which can be claimed only when its holder lets go. */
  | { type: 'session-taken'; session: string };

export interface SharedWorkerMessage<Message> {
  id: number;
  message: Message;
}

/** A transport, known by the one function that takes all its replies. */
export type Client = (reply: SharedWorkerMessage<ArbiterReply>) => void;

type Holders = Map<string, { session: string; client: Client }>;

const LOCK_TIMEOUT = 10_000;
const UNASKED = 0;

const toSessions = (holders: Holders): Sessions =>
  Object.fromEntries([...holders].map(([path, { session }]) => [path, session]));

const findPath = (holders: Holders, session: string) =>
  [...holders].find(([, holder]) => holder.session === session)?.[0];

/** Knows which session holds which device, and lets one page at a time list, open or close devices. */
export class SessionArbiter {
  private readonly normalSessions: Holders = new Map();
  private readonly debugSessions: Holders = new Map();
  private readonly closed = new WeakSet<Client>();
  private counter = 0;
  private chain: Promise<unknown> = Promise.resolve();
  private lock?: { client: Client; intent: number; release(done?: SharedWorkerMessage<Done>): void };

  handle({ id, message }: SharedWorkerMessage<ArbiterRequest>, client: Client): void {
    const ownLock = this.lock?.client === client ? this.lock : undefined;
    if ('intent' in message) {
      if (ownLock?.intent === message.intent) ownLock.release({ id, message });
      else client({ id, message: { type: 'timed-out' } });
      return;
    }
    if (message.type === 'client-closed') {
      this.closed.add(client);
      ownLock?.release();
    }
    this.chain = this.chain.then(() => this.serve(id, message, client)).catch(() => {});
  }

  private async serve(id: number, message: Exclude<ArbiterRequest, Done>, client: Client) {
    // Nobody would give the lock back.
    if (this.closed.has(client) && message.type.endsWith('-intent')) return;
    switch (message.type) {
      case 'acquire-intent':
        return this.acquire(id, message, client);
      case 'release-intent':
        return this.release(id, message, client);
      case 'enumerate-intent': {
        const done = await this.hold(id, { type: 'ok' }, client);
        return done && client({ id: done.id, message: { type: 'ok' } });
      }
      case 'release-onclose': {
        const closing = findPath(this.normalSessions, message.session);
        return this.dropSessions((path) => path === closing);
      }
      case 'client-closed':
        return this.dropSessions((_, holder) => holder === client);
      case 'get-sessions-and-disconnect':
        this.dropSessions((path) => !message.devices.some((device) => device.path === path));
        return this.tellSessions(id, client);
    }
  }

  private async acquire(id: number, intent: Extract<Intent, { path: string }>, client: Client) {
    const { path, previous, debug } = intent;
    const [own, other] = this.getLinks(debug);
    const holder = own.get(path);
    if ((holder?.session ?? null) !== (previous ?? null)) {
      return client({ id, message: { type: 'wrong-previous-session' } });
    }
    own.delete(path);
    holder?.client({ id: UNASKED, message: { type: 'session-taken', session: holder.session } });

    const done = await this.hold(
      id,
      { type: 'other-session', otherSession: other.get(path)?.session },
      client,
    );
    if (!done) return;
    if (done.message.type !== 'acquire-done') return client({ id: done.id, message: { type: 'ok' } });
    const session = `${debug ? 'debug' : ''}${++this.counter}`;
    own.set(path, { session, client });
    client({ id: done.id, message: { type: 'session-number', number: session } });
  }

  private async release(
    id: number,
    { session, debug }: Extract<Intent, { session: string }>,
    client: Client,
  ) {
    const [own, other] = this.getLinks(debug);
    const path = findPath(own, session);
    if (path === undefined) return client({ id, message: { type: 'double-release' } });
    const done = await this.hold(id, { type: 'path', path, otherSession: other.get(path)?.session }, client);
    if (!done) return;
    own.delete(path);
    client({ id: done.id, message: { type: 'ok' } });
  }

  /** Answers an intent and waits for its done message; nothing when the client has stalled or gone. */
  private hold(intent: number, reply: ArbiterReply, client: Client) {
    const done = create<SharedWorkerMessage<Done> | undefined>();
    const release = (message?: SharedWorkerMessage<Done>) => {
      clearTimeout(timer);
      this.lock = undefined;
      done.resolve(message);
    };
    const timer = setTimeout(() => {
      release();
      client({ id: intent, message: { type: 'timed-out' } });
    }, LOCK_TIMEOUT);
    this.lock = { client, intent, release };
    client({ id: intent, message: reply });
    return done.promise;
  }

  /** The link that is meant, and the other one. */
  private getLinks(debug: boolean): [Holders, Holders] {
    return debug ? [this.debugSessions, this.normalSessions] : [this.normalSessions, this.debugSessions];
  }

  private dropSessions(isOver: (path: string, holder: Client) => boolean) {
    for (const holders of [this.normalSessions, this.debugSessions]) {
      for (const [path, { client }] of holders) if (isOver(path, client)) holders.delete(path);
    }
  }

  private tellSessions(id: number, client: Client) {
    const [normalSessions, debugSessions] = [toSessions(this.normalSessions), toSessions(this.debugSessions)];
    client({ id, message: { type: 'sessions', normalSessions, debugSessions } });
  }
}

let pageArbiter: SessionArbiter | undefined;

/** The arbiter of this script: of one page where there are no shared workers, of all pages in the worker. */
export const postModuleMessage = (message: SharedWorkerMessage<ArbiterRequest>, reply: Client) => {
  pageArbiter ??= new SessionArbiter();
  pageArbiter.handle(message, reply);
};
