/*
 * Keeps a list of devices current and turns the differences between two lists into events. The
 * loop in `listen` reads the first list with the transport's `enumerate`, then waits in the
 * transport's `listen` for the next one; the stream's own `enumerate` can put a single read in
 * between. Both paths store their list in `upcoming` and go through `_reportChanges`, which
 * compares it with `current`, so a change found by one isn't reported again by the other. `stop`
 * ends the loop and drops the listeners.
 */
import type { DeviceDescriptor, DeviceTransport } from '@orvel/transport';
import { EventEmitter } from 'eventemitter3';
import { DEVICE, TRANSPORT } from '../constants/index.ts';
import { DataManager } from '../data/index.ts';
import { debug, promiseUtils } from '../utils/index.ts';

/** A read that fails sooner than this has found nobody to talk to. */
const QUICK_FAILURE = 1100;
const RETRY_PAUSE = 1000;

/** What has changed between two lists of descriptors. */
export interface DeviceDescriptorDiff {
  connected: DeviceDescriptor[];
  disconnected: DeviceDescriptor[];
  changedSessions: DeviceDescriptor[];
  /**
   * `acquired` and `released` split `changedSessions` by whether the new session is a string; the
   * debug lists are split the same way.
   */
  acquired: DeviceDescriptor[];
  released: DeviceDescriptor[];
  changedDebugSessions: DeviceDescriptor[];
  debugAcquired: DeviceDescriptor[];
  debugReleased: DeviceDescriptor[];
  didUpdate: boolean;
  descriptors: DeviceDescriptor[];
}

export interface StreamEvents {
  [TRANSPORT.START]: [];
  [TRANSPORT.START_PENDING]: [devices: number];
  [TRANSPORT.ERROR]: [error: Error];
  [TRANSPORT.UPDATE]: [diff: DeviceDescriptorDiff];
  [DEVICE.CONNECT]: [descriptor: DeviceDescriptor];
  [DEVICE.DISCONNECT]: [descriptor: DeviceDescriptor];
  [DEVICE.ACQUIRED]: [descriptor: DeviceDescriptor];
  [DEVICE.RELEASED]: [descriptor: DeviceDescriptor];
  [DEVICE.CHANGED]: [descriptor: DeviceDescriptor];
}

const log = debug.initLog('DescriptorStream');

/**
 * Matches descriptors by path alone. A device that has just appeared counts as connected only,
 * even when it has a session, because there is no earlier entry to compare it with.
 */
const compare = (current: DeviceDescriptor[], upcoming: DeviceDescriptor[]): DeviceDescriptorDiff => {
  const find = (list: DeviceDescriptor[], { path }: DeviceDescriptor) =>
    list.find((descriptor) => descriptor.path === path);
  const changed = (field: 'session' | 'debugSession') =>
    upcoming.filter((descriptor) => {
      const previous = find(current, descriptor);
      // A missing session and null count as equal, so going from undefined to null is no change.
      return previous && (previous[field] ?? null) !== (descriptor[field] ?? null);
    });

  const connected = upcoming.filter((descriptor) => !find(current, descriptor));
  const disconnected = current.filter((descriptor) => !find(upcoming, descriptor));
  const changedSessions = changed('session');
  const changedDebugSessions = changed('debugSession');
  return {
    connected,
    disconnected,
    changedSessions,
    acquired: changedSessions.filter(({ session }) => typeof session === 'string'),
    released: changedSessions.filter(({ session }) => typeof session !== 'string'),
    changedDebugSessions,
    debugAcquired: changedDebugSessions.filter(({ debugSession }) => typeof debugSession === 'string'),
    debugReleased: changedDebugSessions.filter(({ debugSession }) => typeof debugSession !== 'string'),
    didUpdate: [connected, disconnected, changedSessions, changedDebugSessions].some((list) => list.length),
    descriptors: upcoming,
  };
};

/** Watches the transport's list of devices and reports what changes in it. */
export class DescriptorStream extends EventEmitter<StreamEvents> {
  listening = false;
  listenTimestamp = 0;
  /** The last list reported; null until the first has been read. */
  current: DeviceDescriptor[] | null = null;
  upcoming: DeviceDescriptor[] = [];

  constructor(readonly transport: DeviceTransport) {
    super();
    debug.enableLogByPrefix('DescriptorStream', Boolean(DataManager.getSettings('debug')));
  }

  /** Runs until `stop`, or until the transport is found dead. */
  async listen() {
    this.listening = true;
    while (this.listening) {
      // Taken before the wait: `enumerate` may fill `current` meanwhile, and the loop's first list
      // still has to report the start.
      const previous = this.current;
      log.debug('Start listening', previous);
      this.listenTimestamp = Date.now();
      try {
        const upcoming = previous ? await this.transport.listen(previous) : await this.transport.enumerate();
        // After a `stop` during the wait the list is dropped and `current` stays as it was.
        if (!this.listening) return;
        if (!previous) this.reportStart(upcoming.length);
        this.upcoming = upcoming;
        this._reportChanges();
      } catch (error) {
        const elapsed = Date.now() - this.listenTimestamp;
        log.debug('Listen error', 'timestamp', elapsed, typeof error);
        // The time runs from the start of this read: a failure after 500 ms ends the loop with an
        // error event, one after 2000 ms leads to the pause and another read.
        if (elapsed <= QUICK_FAILURE) {
          log.debug('Transport error');
          if (this.listening) this.emit(TRANSPORT.ERROR, error as Error);
          return;
        }
        await promiseUtils.resolveAfter(RETRY_PAUSE);
      }
    }
  }

  private reportStart(devices: number) {
    // An empty first list gives the plain start even with the setting on, as there is no device to
    // announce.
    if (devices && DataManager.getSettings('pendingTransportEvent')) {
      this.emit(TRANSPORT.START_PENDING, devices);
    } else {
      this.emit(TRANSPORT.START);
    }
  }

  /** Reads the list once more, beside the long wait for its next change. */
  async enumerate() {
    if (!this.listening) return;
    try {
      this.upcoming = await this.transport.enumerate();
      this._reportChanges();
    } catch {
      // The loop finds out for itself.
    }
  }

  stop() {
    this.listening = false;
    this.removeAllListeners();
  }

  _reportChanges() {
    const diff = compare(this.current ?? [], this.upcoming);
    // Stored even when nothing is reported, so that the next comparison starts from the latest
    // list read.
    this.current = this.upcoming;
    if (!diff.didUpdate || !this.listening) return;

    // The single events come before the update that carries the whole diff. A session that goes
    // from '1' to '2' gives acquired, changed and then the update; a changed debug session gives
    // the update alone.
    for (const descriptor of diff.connected) this.emit(DEVICE.CONNECT, descriptor);
    for (const descriptor of diff.disconnected) this.emit(DEVICE.DISCONNECT, descriptor);
    for (const descriptor of diff.acquired) this.emit(DEVICE.ACQUIRED, descriptor);
    for (const descriptor of diff.released) this.emit(DEVICE.RELEASED, descriptor);
    for (const descriptor of diff.changedSessions) this.emit(DEVICE.CHANGED, descriptor);
    this.emit(TRANSPORT.UPDATE, diff);
  }
}
