import type { AcquireInput, DeviceDescriptor, DeviceTransport } from '../DeviceTransport.ts';
import { parseConfigure, type Root } from '../lowlevel/protobuf/index.ts';
import type { MessageObject } from '../MessageObject.ts';
import { create } from '../utils/defered.ts';
import { waitAtMost } from '../utils/timers.ts';
import { ArbiterClient, expectReply } from './ArbiterClient.ts';
import { Link } from './Link.ts';
import type { LowlevelPlugin } from './LowlevelPlugin.ts';
import { SessionLostError } from './SessionLostError.ts';

/** A link that this transport has acquired. */
interface HeldLink {
  path: string;
  debug: boolean;
  link: Link;
}

/** What other pages do shows only when the arbiter is asked. */
const POLL = 500;
const MAX_POLLS = 60;

const STOPPED = 'Transport stopped.';
const NOT_AVAILABLE = 'Session not available.';
const RELEASED = 'Device released or disconnected';

const ignore = () => {};

const getListenKey = (descriptors: DeviceDescriptor[]) =>
  JSON.stringify(descriptors.map(({ path, session }) => [path, session ?? null]));

const byPath = (a: DeviceDescriptor, b: DeviceDescriptor) =>
  a.path.localeCompare(b.path, 'en', { numeric: true });

/** Reaches devices through a plugin, and shares them with the origin's other pages through the arbiter. */
export class LowlevelTransportWithSharedConnections<Plugin extends LowlevelPlugin = LowlevelPlugin>
  implements DeviceTransport
{
  readonly name = 'LowlevelTransportWithSharedConnections';
  readonly version: string;
  readonly isOutdated = false;
  debug = false;
  configured = false;
  stopped = false;
  requestNeeded = false;

  private _messages?: Root;
  private _lastStringified = '';
  private client?: ArbiterClient;
  /** By session. */
  private readonly links = new Map<string, HeldLink>();
  /** Why sessions were lost, for a holder that was between two messages then. */
  private readonly lostSessions = new Map<string, SessionLostError['reason']>();
  /** By path: the browser refuses to open or close a device while it is still doing so. */
  private readonly deviceQueues = new Map<string, Promise<unknown>>();
  /** Resolved, and replaced, when the list is known to have changed. */
  private change = create();
  private readonly stopping = new AbortController();

  /** @param _sharedWorkerFactory without it, the devices are shared within this page only */
  constructor(
    readonly plugin: Plugin,
    private readonly _sharedWorkerFactory?: () => SharedWorker,
  ) {
    if (!plugin.allowsWriteAndEnumerate) {
      throw new Error('Plugin with shared connections cannot disallow write and enumerate');
    }
    this.version = plugin.version;
  }

  async init(debug?: boolean) {
    this.debug = !!debug;
    this.requestNeeded = this.plugin.requestNeeded;
    await this.plugin.init(debug);
    if (this.stopped) throw new Error(STOPPED);
    this.plugin.watch(() => this.wakeListen(), this.stopping.signal);
    const onTaken = (session: string) => void this.endLink(session, new SessionLostError('taken'));
    this.client = new ArbiterClient(onTaken, this._sharedWorkerFactory?.());
  }

  async configure(schema: string | object) {
    this._messages = parseConfigure(schema);
    this.configured = true;
  }

  async enumerate(): Promise<DeviceDescriptor[]> {
    const lock = await this.arbiter.lock({ type: 'enumerate-intent' }, 'ok');
    // A link that is acquired from here on may be missing in this list.
    const held = [...this.links];
    const devices = await lock.during(this.plugin.enumerate()).finally(() => lock.finish('enumerate-done'));
    const reply = await this.arbiter.sendToWorker({ type: 'get-sessions-and-disconnect', devices });
    const { normalSessions, debugSessions } = expectReply(reply, 'sessions');

    for (const [session, { path, debug }] of held) {
      if ((debug ? debugSessions : normalSessions)[path] === session) continue;
      const isListed = devices.some((device) => device.path === path);
      void this.endLink(session, new SessionLostError(isListed ? 'taken' : 'unplugged'));
    }
    return devices
      .map(({ path, debug }) => ({
        path,
        debug,
        session: normalSessions[path],
        debugSession: debugSessions[path],
      }))
      .sort(byPath);
  }

  async listen(previous?: DeviceDescriptor[]) {
    const known = previous ? getListenKey(previous) : this._lastStringified;
    for (let polls = 0; ; polls++) {
      const { change } = this;
      const descriptors = await this.enumerate();
      const key = getListenKey(descriptors);
      if (key !== known || polls === MAX_POLLS) {
        this._lastStringified = key;
        return descriptors;
      }
      await waitAtMost(change.promise, POLL);
    }
  }

  async acquire({ path, previous }: AcquireInput, debug: boolean) {
    const lock = await this.arbiter.lock({ type: 'acquire-intent', path, previous, debug }, 'other-session');
    const connecting = this.enqueue(path, () => this.plugin.connect(path, debug, !lock.reply.otherSession));
    try {
      await lock.during(connecting).catch(async (error) => {
        await lock.finish('acquire-failed').catch(ignore);
        throw error;
      });
      const { number: session } = expectReply(await lock.finish('acquire-done'), 'session-number');
      if (this.stopped) throw new Error(STOPPED);
      const link = new Link({
        send: (chunk) => this.plugin.send(path, chunk, debug),
        receive: () => this.plugin.receive(path, debug),
        messages: () => this.messages(),
      });
      this.links.set(session, { path, debug, link });
      return session;
    } catch (error) {
      // The device may open after all, when the lock is gone.
      void this.disconnect(path, debug);
      throw error;
    } finally {
      this.wakeListen();
    }
  }

  async release(session: string, onclose: boolean, debug: boolean) {
    if (onclose && !debug) {
      this.client?.tell({ type: 'release-onclose', session });
      void this.endLink(session, new Error(RELEASED));
      return;
    }
    const lock = await this.arbiter.lock({ type: 'release-intent', session, debug }, 'path');
    await lock.during(this.endLink(session, new Error(RELEASED)));
    await lock.finish('release-done');
    this.wakeListen();
  }

  async call(session: string, name: string, data: MessageObject, debug: boolean) {
    return this.getLink(session, debug).call(name, data);
  }

  async post(session: string, name: string, data: MessageObject, debug: boolean) {
    return this.getLink(session, debug).post(name, data);
  }

  async read(session: string, debug: boolean) {
    return this.getLink(session, debug).read();
  }

  async requestDevice() {
    await this.plugin.requestDevice();
    this.wakeListen();
  }

  setBridgeLatestUrl() {}

  setBridgeLatestVersion() {}

  stop() {
    this.stopped = true;
    this.stopping.abort();
    const error = new Error(STOPPED);
    for (const session of this.links.keys()) void this.endLink(session, error);
    this.client?.close(error);
    this.wakeListen();
  }

  private get arbiter() {
    if (!this.client) throw new Error('Transport not initialized.');
    return this.client;
  }

  private messages() {
    if (!this._messages) throw new Error('Transport not configured.');
    return this._messages;
  }

  /** The arbiter isn't asked: it tells of a session that is taken, and its lock must not hold up a Cancel. */
  private getLink(session: string, debug: boolean) {
    const held = this.links.get(session);
    if (held?.debug === debug) return held.link;
    const reason = this.lostSessions.get(session);
    throw reason
      ? new SessionLostError(reason, NOT_AVAILABLE)
      : new Error(this.stopped ? STOPPED : NOT_AVAILABLE);
  }

  /** Ends what waits on a session, and lets go of its interface. */
  private async endLink(session: string, error: Error) {
    const held = this.links.get(session);
    if (!held) return;
    this.links.delete(session);
    if (error instanceof SessionLostError) this.lostSessions.set(session, error.reason);
    await this.disconnect(held.path, held.debug, held.link.end(error));
    this.wakeListen();
  }

  private disconnect(path: string, debug: boolean, lastWrite?: Promise<void>) {
    return this.enqueue(path, async () => {
      await lastWrite;
      // The other link may be another page's, which has a handle of its own.
      const isLast = ![...this.links.values()].some((other) => other.path === path);
      await this.plugin.disconnect(path, debug, isLast);
    }).catch(ignore);
  }

  private enqueue(path: string, step: () => Promise<void>) {
    const done = (this.deviceQueues.get(path) ?? Promise.resolve()).then(step);
    this.deviceQueues.set(path, done.catch(ignore));
    return done;
  }

  private wakeListen() {
    this.change.resolve();
    this.change = create();
  }
}
