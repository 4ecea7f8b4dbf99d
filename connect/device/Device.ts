import { type DeviceDescriptor, type DeviceTransport, SessionLostError } from '@orvel/transport';
import { DEVICE, ERRORS } from '../constants/index.ts';
import { DataManager } from '../data/index.ts';
import { debug, deferred, promiseUtils } from '../utils/index.ts';
import { DeviceCommands } from './DeviceCommands.ts';
import { DeviceState } from './DeviceState.ts';

/** How long a new device may take to say what it is. */
const FIRST_READ_LIMIT = 3000;
const FIRST_READ_TIMEOUT = 'GetFeatures timeout';
/** The second attempt may take longer, but nobody who could cancel it waits for its end. */
const SECOND_READ_LIMIT = 10_000;
/** How long the descriptor stream may take to show that a session was taken, and that it was given back. */
const CONFIRMATION_LIMIT = 10_000;
const RELEASE_LIMIT = 3000;
/** How long a cancelled device may take to answer before its session is given back regardless. */
const LAST_REPLY_LIMIT = 3000;

export interface RunOptions {
  /** Hold the device beyond the run; false gives back also what an earlier run has kept. */
  keepSession?: boolean;
  useEmptyPassphrase?: boolean;
  /** Don't read the features again after the work. */
  skipFinalReload?: boolean;
  useCardanoDerivation?: boolean;
}

/** The events that a call listens to while it has the device. */
const CALL_EVENTS = [DEVICE.BUTTON, DEVICE.PIN, DEVICE.WORD, DEVICE.PASSPHRASE, DEVICE.PASSPHRASE_ON_DEVICE];

type Signal = ReturnType<typeof deferred.create>;

const log = debug.initLog('Device');
const ignore = () => undefined;

/** Transports may fail with a bare text. */
const toError = (error: unknown) => (error instanceof Error ? error : new Error(String(error)));

/** One physical device: its session on the transport, and the one run that may use it at a time. */
export class Device extends DeviceState {
  loaded = false;
  /** Reading the features has failed before. */
  inconsistent = false;
  keepSession = false;
  /** Another device is at its place, or another program has wiped it: its wallets aren't there any more. */
  isReplaced = false;
  readonly hasDebugLink: boolean;
  runPromise: Signal | null = null;
  commands?: DeviceCommands;

  /** The session that we took. The descriptor shows it too once the stream has seen it. */
  private activitySessionID: string | null = null;
  /** The run whose work is done, and which only reads the features once more. */
  private finishedRun?: Signal;
  private acquiring?: Promise<void>;
  private releasing?: Promise<void>;
  /** The stream has shown our session, or its end. */
  private confirmed = deferred.create();
  private released = deferred.create();

  constructor(
    readonly transport: DeviceTransport,
    descriptor: DeviceDescriptor,
  ) {
    super(descriptor);
    this.hasDebugLink = Boolean(descriptor.debug);
    debug.enableLogByPrefix('Device', Boolean(DataManager.getSettings('debug')));
  }

  static fromDescriptor(transport: DeviceTransport, descriptor: DeviceDescriptor) {
    return new Device(transport, { ...descriptor, session: null });
  }

  /** A device that isn't read now: it is used elsewhere, or the system refuses access. */
  static createUnacquired(
    transport: DeviceTransport,
    descriptor: DeviceDescriptor,
    unreadableError?: string,
  ) {
    const device = new Device(transport, descriptor);
    device.unreadableError = unreadableError;
    return device;
  }

  isUsed() {
    return typeof this.originalDescriptor.session === 'string';
  }

  isUsedHere() {
    return this.isUsed() && this.originalDescriptor.session === this.activitySessionID;
  }

  isUsedElsewhere() {
    return this.isUsed() && !this.isUsedHere();
  }

  isRunning() {
    return this.runPromise !== null;
  }

  /** A run has been completed. */
  isLoaded() {
    return this.loaded;
  }

  isInconsistent() {
    return this.inconsistent;
  }

  getCommands() {
    if (!this.commands) throw ERRORS.TypedError('Runtime', 'Device is not acquired');
    return this.commands;
  }

  /** Wakes the device up in the wallet of the current instance. */
  async initialize(useEmptyPassphrase = false, deriveCardano = false) {
    const request = this.getInitializeMessage(useEmptyPassphrase, deriveCardano);
    const { message } = await this.getCommands().typedCall('Initialize', 'Features', request);
    const known = this.features?.device_id;
    if (known && message.device_id && message.device_id !== known) {
      this.isReplaced = true;
      throw ERRORS.TypedError('Device_NotFound');
    }
    this.updateFeatures(message);
  }

  async getFeatures() {
    const reply = await this.getCommands().typedCall('GetFeatures', 'Features');
    this.updateFeatures(reply.message);
  }

  /**
   * Finds out which wallet the device has open.
   * @returns its state when the host expects another one
   */
  async validateState(networkType?: string): Promise<string | undefined> {
    if (!this.features) return undefined;
    const address = await this.getCommands().getDeviceState(networkType);
    return this.recognizeWallet(address, networkType);
  }

  async waitForFirstRun() {
    if (!this.loaded) await this.runPromise?.promise;
  }

  /**
   * Takes the device for one piece of work and waits for its end. Without work the device is only read.
   * After a failure of the work the device stays taken until `cleanup`.
   */
  async run(fn?: () => Promise<unknown>, options: RunOptions = {}): Promise<void> {
    if (this.runPromise) {
      log.debug('Previous call is still running');
      throw ERRORS.TypedError('Device_CallInProgress');
    }
    const run = deferred.create();
    this.runPromise = run;
    this._runInner(run, fn, options).then(run.resolve, (error) => run.reject(toError(error)));
    await run.promise;
  }

  private async _runInner(run: Signal, fn: (() => Promise<unknown>) | undefined, options: RunOptions) {
    /** Waits for a step, but no longer than the run lasts. */
    const during = <Result>(step: Promise<Result>) => Promise.race([step, run.promise as Promise<never>]);

    const isKept = this.isUsedHere() && this.commands && !this.commands.isDisposed();
    if (!isKept || !this.getExternalState()) {
      try {
        await during(this.acquire());
        const { useEmptyPassphrase, useCardanoDerivation } = options;
        const initialize = () => this.initialize(useEmptyPassphrase, useCardanoDerivation);
        await during(fn ? this.read(initialize) : this.read(() => this.getFeatures(), FIRST_READ_LIMIT));
      } catch (error) {
        if (this.runPromise === run) this.runPromise = null;
        throw error;
      }
    }

    if (options.keepSession) this.keepSession = true;
    await during(this.waitForConfirmation());
    if (fn) await during(fn());

    // The work is done: what happens to the device from here on doesn't undo it.
    this.finishedRun = run;
    if (this.loaded && this.features && !options.skipFinalReload) {
      await during(this.getFeatures().catch((error) => log.debug('Final read failed', error)));
    }
    this.loaded = true;
    if (this.runPromise === run) this.runPromise = null;
    if (options.keepSession === false) this.keepSession = false;
    await this.release();
  }

  /** Learns the device's features, with a second attempt when a new device doesn't answer. */
  private async read(ask: () => Promise<void>, limit?: number): Promise<void> {
    try {
      if (!limit) return await ask();
      await promiseUtils.within(ask(), limit, () => {
        throw new Error(FIRST_READ_TIMEOUT);
      });
    } catch (error) {
      if (this.isReplaced) throw error;
      const { message, code } = toError(error) as Error & { code?: string };
      const isFirstTimeout = !this.inconsistent && message === FIRST_READ_TIMEOUT;
      this.inconsistent = true;
      if (isFirstTimeout) {
        await this.acquire();
        return this.read(() => this.initialize(), SECOND_READ_LIMIT);
      }
      throw ERRORS.TypedError('Device_InitializeFailed', `Initialize failed: ${message}, code: ${code}`);
    }
  }

  /** The session is ours for certain only when the stream shows it: another program may have taken it since. */
  private async waitForConfirmation() {
    await promiseUtils.within(this.confirmed.promise, CONFIRMATION_LIMIT, () => {
      throw ERRORS.TypedError('Device_UsedElsewhere');
    });
  }

  async acquire() {
    await this.acquiring?.catch(ignore);
    await this.releasing;
    this.confirmed = deferred.create();
    this.released = deferred.create();
    this.acquiring = this._takeSession().finally(() => {
      this.acquiring = undefined;
    });
    await this.acquiring;
    // The run may have ended meanwhile: nobody else would give the session back.
    if (!this.runPromise) await this.release();
  }

  private async _takeSession() {
    const { path, session } = this.originalDescriptor;
    const previous = this.activitySessionID ?? session ?? null;
    // The old session ends with this, which is no loss.
    this.commands?.dispose();
    const taken = await this.transport.acquire({ path, previous }, false).catch((error) => {
      this.noticeLoss(error);
      throw error;
    });
    log.debug('Expected session id:', taken);
    this.activitySessionID = taken;
    this.commands = new DeviceCommands(this, this.transport, taken);
  }

  /** Gives the session back, unless it is kept. Never fails: what can't be given back is lost already. */
  async release() {
    if (this.keepSession || !this.activitySessionID) return;
    this.releasing ??= this._giveSessionBack(this.activitySessionID).finally(() => {
      this.releasing = undefined;
    });
    await this.releasing;
  }

  private async _giveSessionBack(session: string) {
    this.commands?.dispose();
    await promiseUtils.within(this.commands?.callPromise?.catch(ignore), LAST_REPLY_LIMIT);
    try {
      await this.transport.release(session, false, false);
      await promiseUtils.within(this.released.promise, RELEASE_LIMIT);
    } catch (error) {
      log.debug('Release failed', error);
    }
    if (this.activitySessionID === session) {
      this.activitySessionID = null;
      this.originalDescriptor = { ...this.originalDescriptor, session: null };
    }
  }

  /** Ends whatever a call has left behind. */
  async cleanup() {
    for (const event of CALL_EVENTS) this.removeAllListeners(event);
    this.runPromise = null;
    await this.release();
    // A session that is kept never shows as free, and the list still has to hear that the device was read.
    if (this.features && this.activitySessionID) this.emit(DEVICE.ACQUIRED);
  }

  private endRun(error: Error) {
    const run = this.runPromise;
    this.runPromise = null;
    run?.reject(error);
  }

  /** The device is no longer ours: a run fails unless its work is done. */
  private lose(error: Error) {
    this.forgetSession();
    if (this.runPromise === this.finishedRun) this.finishedRun.resolve(undefined);
    this.endRun(error);
  }

  interruptionFromUser(error: Error) {
    log.debug('+++++interruptionFromUser');
    this.commands?.cancel().catch(ignore);
    this.commands?.dispose();
    this.endRun(error);
  }

  interruptionFromOutside() {
    log.debug('+++++interruptionFromOutside');
    this.lose(ERRORS.TypedError('Device_UsedElsewhere'));
  }

  /** The device is gone. */
  disconnect() {
    log.debug('DISCONNECT CLEANUP!');
    this.lose(ERRORS.TypedError('Device_Disconnected'));
  }

  /** The direct USB path knows why a session has ended before the descriptor stream does. */
  noticeLoss(error: unknown) {
    if (!(error instanceof SessionLostError)) return;
    if (error.reason === 'unplugged') this.disconnect();
    else this.interruptionFromOutside();
  }

  private forgetSession() {
    this.commands?.dispose();
    this.activitySessionID = null;
    this.keepSession = false;
    this.released.resolve(undefined);
  }

  /** The transport ends: leave the device free for other programs. */
  dispose() {
    this.removeAllListeners();
    if (this.activitySessionID) {
      // The daemon ends by itself what nobody needs any more, and only that: a backup or an update has to go on.
      if (this.transport.activeName !== 'BridgeTransport') this.commands?.cancel().catch(ignore);
      this.transport.release(this.activitySessionID, true, false).catch(ignore);
    }
    this.disconnect();
  }

  /** Old daemons let go of a waiting call only when the session is taken anew. */
  async legacyForceRelease() {
    if (!this.isUsedHere()) return;
    await this.acquire();
    await this.getFeatures();
    await this.release();
  }

  override setInstance(instance: number) {
    // The kept session belongs to the other wallet: the next run has to take the device anew.
    if (instance !== this.instance && this.keepSession) {
      this.commands?.dispose();
      this.keepSession = false;
    }
    super.setInstance(instance);
  }

  /** Follows what the descriptor stream reports of the device's session. */
  async updateDescriptor(upcoming: DeviceDescriptor) {
    const next = upcoming.session ?? null;
    log.debug('updateDescriptor', this.originalDescriptor.session, next, this.activitySessionID);
    if (!this.originalDescriptor.session && !next && !this.activitySessionID) return;

    // Until the answer is here, our own session looks like another program's.
    if (this.acquiring !== undefined) await this.acquiring.catch(ignore);
    const hasChanged = next !== (this.originalDescriptor.session ?? null);
    this.originalDescriptor = upcoming;
    if (next === null) this.emit(DEVICE.ACQUIRED);

    if (next !== null && next === this.activitySessionID) {
      log.debug('ACQUIRED BY MYSELF');
      this.confirmed.resolve(undefined);
    } else if (!hasChanged) {
      // A list from before our acquire.
    } else if (next !== null || (this.commands && !this.commands.isDisposed())) {
      log.debug('ACQUIRED BY OTHER');
      this.interruptionFromOutside();
    } else if (this.activitySessionID) {
      log.debug('RELEASED BY MYSELF');
      this.forgetSession();
    } else {
      log.debug('RELEASED BY OTHER APP');
      this.featuresNeedsReload = true;
      this.keepSession = false;
    }
  }
}
