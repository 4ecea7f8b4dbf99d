import type { LinkName, PluggedDevice } from './bus.ts';
import { Session } from './Session.ts';

/** A device in the lists that clients get. */
export interface Descriptor {
  path: string;
  session: string | null;
  debugSession: string | null;
  product: number;
  vendor: number;
  debug: boolean;
}

interface Entry {
  device: PluggedDevice;
  sessions: Partial<Record<LinkName, Session>>;
  /** Done when all earlier sessions have closed the link. It isn't opened again before. */
  endings: Partial<Record<LinkName, Promise<unknown>>>;
  /** The session of a program that reaches the device past this daemon. */
  foreign?: string | undefined;
}

/** The devices that are plugged in, and who holds them. */
export class DeviceTable {
  #entries = new Map<string, Entry>();
  #sessions = new Map<string, Session>();
  /** Sessions that are opening a free device. Listed before the open fails, one would look like another program's. */
  #unlisted = new Set<Session>();
  #watchers = new Set<() => void>();
  #counter = 0;

  plug(device: PluggedDevice): void {
    this.#entries.set(device.path, { device, sessions: {}, endings: {} });
    this.#changed();
  }

  unplug(path: string): void {
    const entry = this.#entries.get(path);
    if (!entry) return;
    this.#entries.delete(path);
    this.#changed();
    for (const session of Object.values(entry.sessions)) void this.#end(session, 'device disconnected', true);
  }

  /** Another program took the device under this session, or let it go. */
  holdElsewhere(path: string, foreign: string | undefined): void {
    const entry = this.#entries.get(path);
    if (!entry || entry.foreign === foreign) return;
    const { normal } = entry.sessions;
    entry.foreign = foreign;
    if (normal) void this.#end(normal, 'device taken by another program', true);
    this.#changed();
  }

  list(): Descriptor[] {
    const idOf = (session?: Session) => (session && !this.#unlisted.has(session) ? session.id : undefined);
    return [...this.#entries.values()].map(({ device, sessions, foreign }) => ({
      path: device.path,
      session: idOf(sessions.normal) ?? foreign ?? null,
      debugSession: idOf(sessions.debug) ?? null,
      product: device.product,
      vendor: device.vendor,
      debug: device.debug,
    }));
  }

  /** The list as soon as it differs from the given one. */
  async listen(previous: Descriptor[], signal: AbortSignal): Promise<Descriptor[]> {
    const known = summary(previous);
    while (summary(this.list()) === known) {
      await new Promise<void>((resolve, reject) => {
        const stop = () => {
          this.#watchers.delete(wake);
          signal.removeEventListener('abort', abort);
        };
        const wake = () => {
          stop();
          resolve();
        };
        const abort = () => {
          stop();
          reject(signal.reason);
        };
        signal.throwIfAborted();
        signal.addEventListener('abort', abort);
        this.#watchers.add(wake);
      });
    }
    return this.list();
  }

  async acquire(name: LinkName, path: string, previous: string | null): Promise<string> {
    const entry = this.#entries.get(path);
    if (!entry) throw new Error('device not found');
    const holder = entry.sessions[name];
    const foreign = name === 'normal' ? entry.foreign : undefined;
    if ((holder?.id ?? foreign ?? null) !== previous) throw new Error('wrong previous session');
    if (holder?.unfinishedWork) {
      const { unfinishedWork, isWaiting } = holder;
      // Between two questions, its client may have gone unnoticed.
      if (!isWaiting) void this.#end(holder, 'session taken by another client');
      throw new Error(unfinishedWork);
    }
    if (holder) void this.#end(holder, 'session taken by another client');

    const session = new Session(String(++this.#counter));
    this.#sessions.set(key(name, session.id), session);
    entry.sessions[name] = session;
    if (foreign) entry.foreign = undefined;
    if (previous === null) this.#unlisted.add(session);
    this.#changed();
    try {
      await entry.endings[name];
      await session.start((listener) => entry.device.open(name, listener));
    } catch (error) {
      await this.#end(session, 'session not found');
      throw error;
    } finally {
      this.#unlisted.delete(session);
      this.#changed();
    }
    return session.id;
  }

  async release(name: LinkName, id: string): Promise<void> {
    const session = this.session(name, id);
    const ending = this.#end(session, 'session released');
    // That can take minutes, and the list tells when it is over.
    if (session.unfinishedWork) return;
    await ending;
    this.#changed();
  }

  session(name: LinkName, id: string): Session {
    const session = this.#sessions.get(key(name, id));
    if (!session) throw new Error('session not found');
    return session;
  }

  hasUnfinishedWork(): boolean {
    return [...this.#entries.values()].some(({ sessions }) => sessions.normal?.unfinishedWork);
  }

  /** Lets every device go. */
  async close(): Promise<void> {
    for (const session of this.#sessions.values()) void this.#end(session, 'daemon stopped');
    await Promise.all([...this.#entries.values()].flatMap(({ endings }) => Object.values(endings)));
  }

  async #end(session: Session, reason: string, isLost = false): Promise<void> {
    for (const [id, held] of this.#sessions) if (held === session) this.#sessions.delete(id);
    const error = new Error(reason);
    const ending = (isLost ? session.lose(error) : session.end(error)).catch(() => {});
    for (const { sessions, endings } of this.#entries.values()) {
      for (const name of ['normal', 'debug'] as const) {
        if (sessions[name] !== session) continue;
        endings[name] = Promise.all([endings[name], ending]);
        // Listed as held, the device is left alone by other clients.
        if (session.unfinishedWork)
          void ending.then(() => {
            if (sessions[name] === session) delete sessions[name];
            this.#changed();
          });
        else delete sessions[name];
      }
    }
    await ending;
  }

  #changed(): void {
    for (const wake of [...this.#watchers]) wake();
  }
}

const key = (name: LinkName, id: string) => `${name} ${id}`;

const summary = (list: Descriptor[]) =>
  JSON.stringify(
    list.map(({ path, session, debugSession }) => [path, session ?? null, debugSession ?? null]).sort(),
  );
