import { DEVICE, ERRORS, POPUP, UI } from '../constants/index.ts';
import { type ConnectSettings, DataManager } from '../data/index.ts';
import type { Device } from '../device/index.ts';
import {
  type CallMessage,
  type CoreEventMessage,
  DeviceMessage,
  ResponseMessage,
  UiMessage,
} from '../message/index.ts';
import { type Deferred, deferred, promiseUtils } from '../utils/index.ts';
import type { AbstractMethod } from './AbstractMethod.ts';
import type { Devices } from './Devices.ts';
import { listenToDevice } from './listenToDevice.ts';
import { find } from './methods/index.ts';
import { pickDevice } from './pickDevice.ts';
import type { UiRequests } from './UiRequests.ts';

const MAX_PIN_ATTEMPTS = 3;
/** A device that has been told to restart needs a moment before it can be read again. */
const REBOOT_PAUSE = 501;

type Failure = Error & { code?: string };

/** What the calls of a core share. */
export interface CallContext {
  readonly settings: ConnectSettings;
  readonly devices: Devices;
  readonly ui: UiRequests;
  /** The calls that have no response yet. */
  readonly calls: Set<Call>;
  readonly postMessage: (message: CoreEventMessage) => void;
}

/**
 * One API call, from the host's message to its one response.
 * It chooses its device and takes its turn: behind a call that is ending, or that came with it before the device's
 * first run had ended, but never behind any other, which makes it fail. `device.run` then holds the session while the
 * checks and the method run, and the response is posted when the device is free for the next call.
 */
export class Call {
  method!: AbstractMethod;
  private turn: 'waiting' | 'running' | 'ending' = 'waiting';
  /** Rejects when the call is cancelled. */
  private readonly cancelled: Deferred<never> = deferred.create();
  private readonly answered: Deferred<void> = deferred.create();
  private readonly trustedHost: boolean;
  private readonly popup: boolean;
  private pinAttempt = 1;

  constructor(
    private readonly message: CallMessage,
    private readonly core: CallContext,
  ) {
    this.trustedHost = core.settings.trustedHost;
    this.popup = core.settings.popup;
  }

  /** Ends when the response has been posted; fails only when there is nobody to answer. */
  async run() {
    const { core, message } = this;
    const { id, payload } = message;
    if (!id || !payload) {
      throw ERRORS.invalidParameter('onCall: message.id or message.payload is missing');
    }
    if (core.devices.preferred && !payload.device) payload.device = core.devices.preferred;

    try {
      this.method = find(message);
    } catch (error) {
      this.post(POPUP.CANCEL_POPUP_REQUEST);
      core.postMessage(ResponseMessage(id, false, { error }));
      return;
    }
    this.method.postMessage = core.postMessage;
    this.method.getPopupPromise = (requestWindow) => core.ui.getPopupPromise(requestWindow);
    this.method.createUiPromise = (type, device) => core.ui.createUiPromise(this, type, device);
    this.method.findUiPromise = (_callId, type) => core.ui.findUiPromise(type);
    this.method.removeUiPromise = (wait) => core.ui.removeUiPromise(wait);

    core.calls.add(this);
    let response: ReturnType<typeof ResponseMessage>;
    try {
      response = ResponseMessage(id, true, await this.getResult());
    } catch (error) {
      response = ResponseMessage(id, false, { error });
    }
    core.calls.delete(this);
    try {
      core.postMessage(response);
    } catch (error) {
      // Not everything can travel from page to page. The host has to hear of the end all the same.
      core.postMessage(ResponseMessage(id, false, { error }));
    }
    this.answered.resolve();
  }

  /** Ends the call wherever it is, unless it has no use for a device. */
  cancel(error: Error) {
    if (!this.method.useDevice || this.turn === 'ending') return;
    if (this.method.takeOverCancel?.(error)) return;
    this.cancelled.reject(error);
    if (this.turn === 'waiting') return;
    this.turn = 'ending';
    this.method.device.interruptionFromUser(error);
  }

  private post(type: string, payload?: unknown) {
    this.core.postMessage(UiMessage(type, payload));
  }

  private async openWindow() {
    await this.core.ui.getPopupPromise().promise;
  }

  private async prepareWindow() {
    if (this.method.useUi) await this.openWindow();
    else this.post(POPUP.CANCEL_POPUP_REQUEST);
  }

  private async getResult() {
    const { core, method } = this;
    if (!method.useDevice) {
      await this.prepareWindow();
      return method.run();
    }
    try {
      if (!core.devices.list && !core.settings.transportReconnect) {
        await this.orCancelled(core.devices.createList());
      }
      this.checkManagement();
      method.setDevice(await this.orCancelled(this.chooseDevice()));
      if (method.debugLink) return await method.run();
      await this.takeTurn();
      return await this.useDevice();
    } finally {
      const isLast = [...core.calls].every((call) => call === this || !call.method.useDevice);
      core.ui.endForCall(this, isLast);
    }
  }

  private orCancelled<Result>(step: Promise<Result>): Promise<Result> {
    return Promise.race([step, this.cancelled.promise]);
  }

  private checkManagement() {
    const needsManagement = this.method.requiredPermissions.includes('management');
    if (!this.popup || !needsManagement || DataManager.isManagementAllowed()) return;
    this.post(POPUP.CANCEL_POPUP_REQUEST);
    throw ERRORS.TypedError('Method_NotAllowed');
  }

  private async chooseDevice(): Promise<Device> {
    try {
      return await pickDevice(this.method, this.core.devices, this.popup);
    } catch (error) {
      if ((error as Failure).code === 'Transport_Missing') {
        await this.openWindow();
        this.post(UI.TRANSPORT);
      } else {
        this.post(POPUP.CANCEL_POPUP_REQUEST);
      }
      throw error;
    }
  }

  /** Waits until the device is free for this call, or fails because another one is using it. */
  private async takeTurn() {
    const { core, method } = this;
    const { device } = method;
    let isConfigured = false;
    /** This call came before the device's first run had ended, when no call could refuse it. */
    const cameFirst = !device.isLoaded();
    for (;;) {
      if (!core.devices.has(device)) throw ERRORS.TypedError('Device_Disconnected');
      const others = [...core.calls].filter((call) => call !== this && call.isFor(device));
      const current = others.find(({ turn }) => turn !== 'waiting');

      if (method.overridePreviousCall && others.length) {
        for (const call of others) {
          call.method.overridden = true;
          call.cancel(ERRORS.TypedError('Method_Override'));
        }
        await this.orCancelled(Promise.all(others.map(({ answered }) => answered.promise)));
      } else if (current && (cameFirst || current.turn === 'ending')) {
        await this.orCancelled(current.answered.promise);
        isConfigured = false;
      } else if (current || (device.isRunning() && device.isLoaded())) {
        throw ERRORS.TypedError('Device_CallInProgress');
      } else if (device.isRunning()) {
        await this.orCancelled(device.waitForFirstRun());
      } else if (isConfigured) {
        this.turn = 'running';
        return;
      } else {
        // Only now: the call before may have been using a schema of its own.
        await this.orCancelled(this.configure(device.getVersion()));
        isConfigured = true;
      }
    }
  }

  private isFor(device: Device) {
    return this.method.device === device && !this.method.debugLink;
  }

  private async configure(schemaOrVersion: object | number[], isCustom = false) {
    await this.core.devices.list?.reconfigure(schemaOrVersion, isCustom);
  }

  private async useDevice() {
    const { core, method } = this;
    const { device, keepSession, useEmptyPassphrase, skipFinalReload, useCardanoDerivation } = method;
    device.setInstance(method.deviceInstance);
    if (method.hasExpectedDeviceState) device.setExternalState(method.deviceState);
    listenToDevice(method, core.ui, this.popup);

    let result: unknown;
    try {
      await device.run(
        async () => {
          result = await this.runOnDevice();
        },
        { keepSession, useEmptyPassphrase, skipFinalReload, useCardanoDerivation },
      );
      if (method.finish) {
        // Cancelled while the device was given back: nothing has been sent yet.
        if (this.turn !== 'running') await this.cancelled.promise;
        result = await method.finish(result);
      }
      if (method.name === 'rebootToBootloader') await this.readAgain(device);
      core.devices.list?.removeAuthPenalty(device);
      return result;
    } catch (error) {
      const { code, message } = error as Failure;
      if (code === 'Device_Disconnected') core.devices.list?.addAuthPenalty(device);
      if (message === ERRORS.WRONG_PREVIOUS_SESSION_ERROR_MESSAGE) await core.devices.list?.enumerate();
      throw error;
    } finally {
      this.turn = 'ending';
      // An answer that comes now is for another call's question.
      core.ui.endForCall(this, false);
      await device.cleanup();
      if (device.isReplaced) core.devices.list?.renewDevice(device);
      core.ui.closeWindow();
      method.dispose();
      await core.devices.list?.restoreMessages();
    }
  }

  /** The device comes back in another mode. It may take its time: the call has done its work already. */
  private async readAgain(device: Device) {
    await promiseUtils.resolveAfter(REBOOT_PAUSE);
    if (!this.core.devices.has(device)) return;
    await device.run(async () => undefined, { skipFinalReload: true }).catch(() => undefined);
  }

  /** The work on the device that is ours: the checks in their order, then the method itself. */
  private async runOnDevice(): Promise<unknown> {
    const { method } = this;
    const { device } = method;

    const fwException = await method.checkFirmwareRange(this.popup);
    if (fwException) {
      if (!this.popup) throw ERRORS.TypedError('Device_FwException', fwException);
      await this.showUntilUnplugged(fwException);
      throw ERRORS.TypedError('Method_Cancel');
    }

    await this.checkMode();
    method.checkPermissions();
    if (!this.trustedHost && method.requiredPermissions.length && !(await method.requestPermissions())) {
      throw ERRORS.TypedError('Method_PermissionsNotGranted');
    }

    const isWarned = await this.warnOfMissingBackup();
    if (device.firmwareStatus === 'outdated') {
      await this.openWindow();
      this.post(UI.FIRMWARE_OUTDATED, device.toMessageObject());
    }

    if (!this.trustedHost && method.confirmation && !(await method.confirmation())) {
      throw ERRORS.TypedError('Method_Cancel');
    }

    await this.configure(device.getVersion());
    const wasLocked = device.features?.unlocked === false;
    if (method.useDeviceState && !(await this.checkWallet())) return this.runOnDevice();
    if (wasLocked && !isWarned) {
      // The device tells of its backup, and whether it may have one, only once its PIN is entered.
      await device.getFeatures();
      this.core.postMessage(DeviceMessage(DEVICE.CHANGED, device.toMessageObject()));
      await this.checkMode();
      await this.warnOfMissingBackup();
    }
    await this.prepareWindow();
    // The window may have come for a later call.
    if (this.turn !== 'running') throw ERRORS.TypedError('Method_Interrupted');

    const messages = method.getCustomMessages();
    if (messages) await this.configure(messages, true);
    return method.run();
  }

  private async checkMode(): Promise<void> {
    const { device, allowDeviceMode, requireDeviceMode } = this.method;
    const modeException = device.hasUnexpectedMode(allowDeviceMode, requireDeviceMode);
    if (!modeException) return;
    device.keepSession = false;
    if (this.popup) await this.showUntilUnplugged(modeException);
    throw ERRORS.TypedError('Device_ModeException', modeException);
  }

  /** Coins of a wallet whose seed isn't written down, or can't be any more, are lost with the device. */
  private async warnOfMissingBackup(): Promise<boolean> {
    const { method } = this;
    const { needs_backup, unfinished_backup } = method.device.features ?? {};
    if (!needs_backup && !unfinished_backup) return false;
    if (method.noBackupConfirmation && !(await method.noBackupConfirmation())) {
      throw ERRORS.TypedError('Method_PermissionsNotGranted');
    }
    await this.openWindow();
    this.post(UI.DEVICE_NEEDS_BACKUP, method.device.toMessageObject());
    return true;
  }

  private async showUntilUnplugged(problem: string) {
    await this.method.ask(problem, DEVICE.DISCONNECT, this.method.device.toMessageObject());
  }

  /**
   * Makes sure that the device has the expected wallet open.
   * @returns false when the user tries again, and the checks with them
   */
  private async checkWallet(): Promise<boolean> {
    const { method } = this;
    const { device } = method;
    try {
      const otherState = await device.validateState(method.network);
      if (!otherState) return true;
      if (!this.popup) throw ERRORS.TypedError('Device_InvalidState');

      const answer = this.core.ui.createUiPromise(this, UI.INVALID_PASSPHRASE_ACTION, device);
      this.post(UI.INVALID_PASSPHRASE, { device: device.toMessageObject() });
      if ((await answer.promise).payload) {
        device.setInternalState(undefined);
        await device.initialize(method.useEmptyPassphrase, method.useCardanoDerivation);
        return false;
      }
      device.setExternalState(otherState);
      return true;
    } catch (error) {
      // The run may be over, and the device in other hands.
      if (this.turn !== 'running') throw error;
      const isPinInvalid = (error as Failure).message === ERRORS.INVALID_PIN_ERROR_MESSAGE;
      if (isPinInvalid && this.pinAttempt < MAX_PIN_ATTEMPTS) {
        this.pinAttempt++;
        this.post(UI.INVALID_PIN, { device: device.toMessageObject() });
        return false;
      }
      // The next call opens a new session, and asks for the passphrase anew.
      device.keepSession = false;
      device.setInternalState(undefined);
      throw error;
    }
  }
}
