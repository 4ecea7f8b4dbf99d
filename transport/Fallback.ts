/*
 * Puts several transports behind the interface of one and settles on the first that both starts
 * and accepts the schema. A call of init tries them all and keeps those that succeeded; configure
 * goes through these in list order, and the first to accept becomes the active one, whose name,
 * version and flags are copied here. Requests about devices then go to it, while the bridge
 * settings and stop reach the whole list. Until a configure has succeeded, the device methods
 * reject.
 */
import type { AcquireInput, DeviceDescriptor, DeviceTransport } from './DeviceTransport.ts';
import type { MessageObject } from './MessageObject.ts';

const NONE_STARTED = 'No transport could be initialized.';

/** Offers the first transport of a list that works. */
export class FallbackTransport implements DeviceTransport {
  name = 'FallbackTransport';
  activeName = '';
  version = '';
  configured = false;
  requestNeeded = false;
  isOutdated?: boolean;
  debug = false;
  readonly transports: DeviceTransport[];
  activeTransport?: DeviceTransport;
  /**
   * What the last successful init could start, in list order; configure tries no others.
   */
  private started: DeviceTransport[] = [];

  constructor(transports: DeviceTransport[]) {
    this.transports = transports;
  }

  async init(debug?: boolean) {
    this.debug = !!debug;
    this.started = await this._tryInitTransports();
    // Provisional: configure may settle on a later transport and then overwrites it. There is a
    // first entry here, because with none started the line above has thrown.
    this.version = this.started[0]!.version;
    this.configured = false;
  }

  async configure(schema: string | object) {
    const active = await this._tryConfigureTransports(schema);
    this.activeTransport = active;
    this.activeName = active.name;
    this.version = active.version;
    this.configured = active.configured;
    this.requestNeeded = active.requestNeeded;
    this.isOutdated = active.isOutdated;
  }

  async enumerate() {
    return this.active().enumerate();
  }

  async listen(previous?: DeviceDescriptor[]) {
    return this.active().listen(previous);
  }

  async acquire(descriptor: AcquireInput, debug: boolean) {
    return this.active().acquire(descriptor, debug);
  }

  async release(session: string, onclose: boolean, debug: boolean) {
    return this.active().release(session, onclose, debug);
  }

  async call(session: string, name: string, data: MessageObject, debug: boolean) {
    return this.active().call(session, name, data, debug);
  }

  async post(session: string, name: string, data: MessageObject, debug: boolean) {
    return this.active().post(session, name, data, debug);
  }

  async read(session: string, debug: boolean) {
    return this.active().read(session, debug);
  }

  async requestDevice() {
    return this.active().requestDevice();
  }

  /**
   * Passed to the whole list, so that it can be set before init, when none is chosen yet.
   */
  setBridgeLatestUrl(url: string) {
    for (const transport of this.transports) transport.setBridgeLatestUrl(url);
  }

  setBridgeLatestVersion(version: string) {
    for (const transport of this.transports) transport.setBridgeLatestVersion(version);
  }

  /**
   * Init may have started several, so stopping the active one alone would leave the others
   * running.
   */
  stop() {
    for (const transport of this.transports) transport.stop();
  }

  private active() {
    if (!this.activeTransport) throw new Error('Transport not configured.');
    return this.activeTransport;
  }

  private async _tryInitTransports() {
    const started: DeviceTransport[] = [];
    // Reaches the caller only when the list is empty; otherwise the error of the last transport
    // that failed has replaced it.
    let failure: unknown = new Error(NONE_STARTED);
    for (const transport of this.transports) {
      try {
        await transport.init(this.debug);
        started.push(transport);
      } catch (error) {
        failure = error;
      }
    }
    if (!started.length) throw failure;
    return started;
  }

  private async _tryConfigureTransports(schema: string | object) {
    let failure: unknown = new Error(NONE_STARTED);
    for (const transport of this.started) {
      try {
        await transport.configure(schema);
        // Leaves at the first success, so the transports after it never get the schema.
        return transport;
      } catch (error) {
        failure = error;
      }
    }
    throw failure;
  }
}
