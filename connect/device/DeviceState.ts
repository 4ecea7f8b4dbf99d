import type { DeviceDescriptor } from '@orvel/transport';
import { EventEmitter } from 'eventemitter3';
import { DEVICE, UI } from '../constants/index.ts';
import { CoinInfo, DataManager, FirmwareInfo } from '../data/index.ts';
import { deviceFeaturesUtils, versionUtils } from '../utils/index.ts';
import type { Features, MessageInput, Messages } from './messageTypes.ts';

export type TextAnswer = (error?: Error | null, text?: string | null) => void;

export interface PassphraseAnswer {
  passphrase: string;
  passphraseOnDevice?: boolean;
  cache?: boolean;
}

/** What the device asks of the core's listeners while it works. */
export interface DeviceEvents {
  [DEVICE.ACQUIRED]: [];
  [DEVICE.BUTTON]: [device: DeviceState, request: { code?: string; pages?: number | null }];
  [DEVICE.PASSPHRASE_ON_DEVICE]: [device: DeviceState];
  [DEVICE.PIN]: [device: DeviceState, type: string, answer: TextAnswer];
  [DEVICE.WORD]: [device: DeviceState, type: string, answer: TextAnswer];
  [DEVICE.PASSPHRASE]: [
    device: DeviceState,
    answer: (response?: PassphraseAnswer | null, error?: Error | null) => void,
  ];
}

export type DeviceMode = 'bootloader' | 'initialize' | 'seedless' | 'normal';
export type FirmwareStatus = ReturnType<typeof FirmwareInfo.getFirmwareStatus>;
export type FirmwareReleaseInfo = ReturnType<typeof FirmwareInfo.getRelease>;

/** The report of a device in the messages to the host. */
export type DeviceMessageObject =
  | { type: 'unreadable'; path: string; label: string; error: string }
  | { type: 'unacquired'; path: string; label: string }
  | {
      type: 'acquired';
      id: string | null;
      path: string;
      label: string;
      /** The wallet that the device was last used with. */
      state?: string;
      status: 'available' | 'occupied' | 'used';
      mode: DeviceMode;
      firmware?: FirmwareStatus;
      firmwareRelease?: FirmwareReleaseInfo;
      features: Features;
      unavailableCapabilities: Record<string, string>;
    };

/** The first firmware of each model whose passphrase sessions have an id. */
const PASSPHRASE_SESSIONS = ['1.9.0', '2.3.0'];

const isAltModeNetworkType = (networkType?: string) => networkType === 'Cardano';

/** What is known of a device: its features, and the wallets that the host uses with it. */
export abstract class DeviceState extends EventEmitter<DeviceEvents> {
  features?: Features;
  /** Another program has used the device since the features were read. */
  featuresNeedsReload = false;
  unavailableCapabilities: Record<string, string> = {};
  unreadableError?: string;

  protected instance = 0;
  private internalState: Record<number, string> = {};
  private externalState: Record<number, string> = {};
  private networkTypeState: Record<number, string> = {};

  originalDescriptor: DeviceDescriptor;

  constructor(descriptor: DeviceDescriptor) {
    super();
    this.originalDescriptor = descriptor;
  }

  abstract isUsedElsewhere(): boolean;

  /** The makers' list may have come after the features. */
  get firmwareStatus(): FirmwareStatus | undefined {
    return this.features && FirmwareInfo.getFirmwareStatus(this.features);
  }

  getDevicePath() {
    return this.originalDescriptor.path;
  }

  /** What wakes the device up in the wallet of the current instance. */
  protected getInitializeMessage(useEmptyPassphrase: boolean, deriveCardano: boolean) {
    const message: MessageInput<'Initialize'> = {};
    if (!this.features) return message;
    message.derive_cardano = deriveCardano;
    const session = this.getInternalState();
    if (!this.useLegacyPassphrase()) {
      if (session) message.session_id = session;
    } else if (useEmptyPassphrase && !this.isK1()) {
      message._skip_passphrase = true;
    }
    return message;
  }

  protected updateFeatures(message: Messages['Features']) {
    const previous = this.features;
    const capabilities = deviceFeaturesUtils.parseCapabilities(message);
    const features: Features = {
      ...message,
      capabilities,
      // Only the reply to Initialize carries it.
      session_id: message.session_id ?? previous?.session_id ?? null,
      // Firmware without this field is never locked.
      unlocked: typeof message.unlocked === 'boolean' ? message.unlocked : true,
      revision: deviceFeaturesUtils.parseRevision(message) ?? null,
      // A locked device doesn't tell, but stays without a backup for as long as it has its id.
      no_backup:
        message.no_backup ?? (previous?.device_id === message.device_id ? previous.no_backup : null) ?? null,
    };

    const version = [features.major_version, features.minor_version, features.patch_version];
    const isChanged =
      versionUtils.versionCompare(version, this.getVersion()) !== 0 ||
      previous?.capabilities.join('') !== capabilities.join('');
    if (isChanged) {
      this.unavailableCapabilities = deviceFeaturesUtils.getUnavailableCapabilities(
        features,
        CoinInfo.getAllNetworks(),
        DataManager.getConfig().supportedFirmware,
      );
    }

    // Wiped: the wallets that were known are gone.
    if (previous?.device_id && previous.device_id !== features.device_id) {
      this.internalState = {};
      this.externalState = {};
      this.networkTypeState = {};
    }

    this.features = features;
    this.featuresNeedsReload = false;
  }

  /**
   * Takes in which wallet the device has open.
   * @param address one that only this wallet has
   * @returns the wallet's state when the host expects another one
   */
  protected recognizeWallet(address: string, networkType?: string): string | undefined {
    const { device_id, session_id } = this.features ?? {};
    const expected = this._altModeChange(networkType) ? undefined : this.getExternalState();
    const state = `${address}@${device_id || 'device_id'}:${this.instance}`;

    if (!this.useLegacyPassphrase() && session_id) this.setInternalState(session_id);
    if (expected && expected !== state) return state;
    if (!expected) this.setExternalState(state);
    return undefined;
  }

  /** Cardano wallets are told apart by an address of their own, which can't be compared with the other one. */
  private _altModeChange(networkType?: string) {
    const previous = this.networkTypeState[this.instance];
    if (networkType) this.networkTypeState[this.instance] = networkType;
    else delete this.networkTypeState[this.instance];
    return isAltModeNetworkType(previous) !== isAltModeNetworkType(networkType);
  }

  setInstance(instance: number) {
    if (instance === this.instance) return;
    // The cached passphrase of old firmware isn't kept for longer than its wallet is in use.
    if (this.isK1() && this.useLegacyPassphrase()) this.setInternalState(undefined);
    this.instance = instance;
  }

  getInstance() {
    return this.instance;
  }

  setInternalState(state: string | null | undefined) {
    if (typeof state === 'string') this.internalState[this.instance] = state;
    else delete this.internalState[this.instance];
  }

  getInternalState(): string | undefined {
    return this.internalState[this.instance];
  }

  setExternalState(state: string | null | undefined) {
    if (typeof state === 'string') {
      this.externalState[this.instance] = state;
    } else {
      delete this.internalState[this.instance];
      delete this.externalState[this.instance];
    }
  }

  getExternalState(): string | undefined {
    return this.externalState[this.instance];
  }

  /** @param versions one version, or one for each model */
  atLeast(versions: string | string[]) {
    if (!this.features) return false;
    const target = typeof versions === 'string' ? versions : versions[this.features.major_version - 1];
    return versionUtils.versionCompare(this.getVersion(), target ?? '0') >= 0;
  }

  useLegacyPassphrase() {
    return !this.atLeast(PASSPHRASE_SESSIONS);
  }

  isUnacquired() {
    return this.features === undefined;
  }

  isBootloader() {
    return Boolean(this.features?.bootloader_mode);
  }

  isInitialized() {
    return Boolean(this.features?.initialized);
  }

  isSeedless() {
    return Boolean(this.features?.no_backup);
  }

  isK1() {
    return this.features?.major_version === 1;
  }

  getVersion(): number[] {
    if (!this.features) return [];
    const { major_version, minor_version, patch_version } = this.features;
    return [major_version, minor_version, patch_version];
  }

  getMode(): DeviceMode {
    if (this.isBootloader()) return 'bootloader';
    if (!this.isInitialized()) return 'initialize';
    return this.isSeedless() ? 'seedless' : 'normal';
  }

  /** The event that tells why a call can't run in the device's mode, or null. */
  hasUnexpectedMode(allowed: string[], required: string[]): string | null {
    if (!this.features) return null;
    if (this.isBootloader() && !allowed.includes(UI.BOOTLOADER)) return UI.BOOTLOADER;
    if (!this.isInitialized() && !allowed.includes(UI.INITIALIZE)) return UI.INITIALIZE;
    if (this.isSeedless() && !allowed.includes(UI.SEEDLESS)) return UI.SEEDLESS;
    if (!this.isBootloader() && required.includes(UI.BOOTLOADER)) return UI.NOT_IN_BOOTLOADER;
    return null;
  }

  toMessageObject(): DeviceMessageObject {
    const path = this.getDevicePath();
    if (this.unreadableError) {
      return { type: 'unreadable', path, error: this.unreadableError, label: 'Unreadable device' };
    }
    if (!this.features) return { type: 'unacquired', path, label: 'Unacquired device' };

    const available = this.isUsedElsewhere() ? 'occupied' : 'available';
    return {
      type: 'acquired',
      id: this.features.device_id,
      path,
      label: this.features.label || 'My Brenik',
      state: this.getExternalState(),
      status: this.featuresNeedsReload ? 'used' : available,
      mode: this.getMode(),
      firmware: this.firmwareStatus,
      firmwareRelease: FirmwareInfo.getRelease(this.features),
      features: this.features,
      unavailableCapabilities: this.unavailableCapabilities,
    };
  }
}
