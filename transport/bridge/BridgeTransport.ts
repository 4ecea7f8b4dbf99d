/*
 * Turns the transport's methods into HTTP requests to a daemon and checks what comes back.
 * Messages are built with the schema from configure, sent as hexadecimal text and decoded from the
 * same form, so call, post and read need configure first, while enumerate, acquire and release do
 * not. The requests to the daemon go through _post, which adds the debug prefix, the time limit
 * and the stop signal; only init asks directly. After stop, _post refuses everything for good.
 */
import { DEFAULT_URL, DEFAULT_VERSION_URL } from '../config.ts';
import type { AcquireInput, DeviceDescriptor, DeviceTransport } from '../DeviceTransport.ts';
import { parseConfigure, type Root } from '../lowlevel/protobuf/index.ts';
import { buildOne, receiveOne } from '../lowlevel/protocol/index.ts';
import type { MessageObject } from '../MessageObject.ts';
import { bytesToHex } from '../utils/hex.ts';
import { semverCompare } from '../utils/semverCompare.ts';
import { checkAcquire, checkDevices, checkInfo, checkVersion } from './checks.ts';
import { type Fetch, type RequestOptions, request, setFetch } from './request.ts';

/** For requests that wait neither for a person nor for a device to be plugged in. */
const TIMEOUT = 20_000;

/**
 * Serves both as the abort reason and as what _post throws, so callers get this same text, not an
 * Error, whether a request was under way or came later.
 */
const STOPPED = 'Transport stopped.';

/** Speaks with the daemon that owns the USB devices and their sessions. */
export class BridgeTransport implements DeviceTransport {
  name = 'BridgeTransport';
  version = '';
  isOutdated?: boolean;
  debug = false;
  configured = false;
  stopped = false;
  requestNeeded = false;
  url: string;
  newestVersionUrl: string;
  bridgeVersion?: string;
  _messages?: Root;
  private readonly stopping = new AbortController();

  constructor(url: string = DEFAULT_URL, newestVersionUrl: string = DEFAULT_VERSION_URL) {
    this.url = url;
    this.newestVersionUrl = newestVersionUrl;
  }

  /** The second argument is accepted for its callers; there is nothing that it changes. */
  static setFetch(replacement: Fetch, _isPage?: boolean) {
    setFetch(replacement);
  }

  async init(debug?: boolean) {
    this.debug = !!debug;
    await this._silentInit();
  }

  async configure(schema: string | object) {
    this._messages = parseConfigure(schema);
    this.configured = true;
  }

  async enumerate() {
    return checkDevices(await this._post('/enumerate'));
  }

  async listen(previous?: DeviceDescriptor[]) {
    if (!previous) throw new Error('Bridge v2 does not support listen without previous.');
    // Naming the timeout as undefined removes the default limit: a change may be hours away.
    return checkDevices(await this._post('/listen', { body: previous, timeout: undefined }));
  }

  async acquire(descriptor: AcquireInput, debug: boolean) {
    return checkAcquire(await this._acquireMixed(descriptor, debug));
  }

  async release(session: string, onclose: boolean, debug: boolean) {
    // The request still goes out when the transport is stopped right after.
    const released = this._post(`/release/${session}`, { debug, signal: undefined, keepalive: onclose });
    // Nobody waits for this one, so its failure must be caught here.
    if (onclose) released.catch(() => {});
    else await released;
  }

  async call(session: string, name: string, data: MessageObject, debug: boolean) {
    // Built before anything is sent: without a schema the call fails and the device has seen
    // nothing.
    const body = this.build(name, data);
    return this.receive(await this._post(`/call/${session}`, { debug, body, timeout: undefined }));
  }

  async post(session: string, name: string, data: MessageObject, debug: boolean) {
    await this._post(`/post/${session}`, { debug, body: this.build(name, data) });
  }

  async read(session: string, debug: boolean) {
    // Checked first, or the daemon would hand over a message that can't be decoded and is then
    // lost.
    this.messages();
    return this.receive(await this._post(`/read/${session}`, { debug, timeout: undefined }));
  }

  requestDevice(): Promise<never> {
    return Promise.reject();
  }

  setBridgeLatestUrl(url: string) {
    this.newestVersionUrl = url;
  }

  setBridgeLatestVersion(version: string) {
    this.bridgeVersion = version;
  }

  stop() {
    this.stopped = true;
    this.stopping.abort(STOPPED);
  }

  /**
   * Asks for the daemon's version, then for the newest one unless it was set beforehand. If that
   * second request fails, init fails too. For example, 2.0.9 against 2.0.10 compares below zero
   * and is outdated.
   */
  private async _silentInit() {
    const info = await request({ url: this.url, method: 'POST', timeout: TIMEOUT });
    this.version = checkInfo(info).version;
    const latest = this.bridgeVersion ?? (await this.fetchLatestVersion());
    this.isOutdated = semverCompare(this.version, latest) < 0;
  }

  private async fetchLatestVersion() {
    // The changing query keeps a cached copy from being returned.
    const url = `${this.newestVersionUrl}?${Date.now()}`;
    return checkVersion(await request({ url, method: 'GET', timeout: TIMEOUT }));
  }

  /**
   * For path 1 on a free link this asks for /acquire/1/null.
   */
  private _acquireMixed({ path, previous }: AcquireInput, debug: boolean) {
    return this._post(`/acquire/${path}/${previous ?? 'null'}`, { debug });
  }

  private async _post(
    path: string,
    { debug, ...options }: { debug?: boolean } & Partial<RequestOptions> = {},
  ) {
    // The signal alone wouldn't do: request listens for an abort still to come and would miss one
    // that has already happened.
    if (this.stopped) throw STOPPED;
    // The caller's options are spread last, so even a key given as undefined replaces its default;
    // listen, call, read and release rely on that.
    return request({
      url: this.url + (debug ? '/debug' : '') + path,
      method: 'POST',
      signal: this.stopping.signal,
      timeout: TIMEOUT,
      ...options,
    });
  }

  private messages() {
    if (!this._messages) throw new Error('Transport not configured.');
    return this._messages;
  }

  private build(name: string, data: MessageObject) {
    return bytesToHex(buildOne(this.messages(), name, data));
  }

  private receive(reply: unknown) {
    // A reply that parsed as JSON arrives as an object or list and can't be a message.
    if (typeof reply !== 'string') throw new Error('Returning data is not string.');
    return receiveOne(this.messages(), reply);
  }
}
