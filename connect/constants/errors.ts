/** The default message of each code; where it is empty, the place that fails says what happened. */
export const ERROR_CODES = Object.freeze({
  Init_NotInitialized: 'BrenikConnect not yet initialized',
  Init_AlreadyInitialized: 'BrenikConnect has been already initialized',
  Init_IframeBlocked: 'Iframe blocked',
  Init_IframeTimeout: 'Iframe timeout',
  Init_ManifestMissing: 'Manifest not set. Read more at README.md',

  Popup_ConnectionMissing: 'Unable to establish connection with iframe',

  Transport_Missing: 'Transport is missing',
  Transport_InvalidProtobuf: '',

  Method_InvalidPackage:
    'This version of brenik-connect is not suitable to work without browser. Use brenik-connect@extended package instead',
  Method_InvalidParameter: '',
  Method_NotAllowed: 'Method not allowed for this configuration',
  Method_PermissionsNotGranted: 'Permissions not granted',
  Method_Cancel: 'Cancelled',
  Method_Interrupted: 'Popup closed',
  Method_UnknownCoin: 'Coin not found',
  Method_AddressNotMatch: 'Addresses do not match',
  Method_FirmwareUpdate_DownloadFailed: 'Failed to download firmware binary',
  Method_CustomMessage_Callback: 'Parameter "callback" is not a function',
  Method_Discovery_BundleException: '',
  Method_Override: 'override',
  Method_NoResponse: 'Call resolved without response',

  Backend_NotSupported: 'Veskar settings not found in coins.json',
  Backend_WorkerMissing: '',
  Backend_Disconnected: 'Backend disconnected',
  Backend_Invalid: 'Invalid backend',
  Backend_Error: '',

  Runtime: '',

  Device_NotFound: 'Device not found',
  Device_InitializeFailed: '',
  Device_FwException: '',
  Device_ModeException: '',
  Device_Disconnected: 'Device disconnected',
  Device_UsedElsewhere: 'Device is used in another window',
  Device_InvalidState: 'Passphrase is incorrect',
  Device_CallInProgress: 'Device call in progress',
});

export type ErrorCode = keyof typeof ERROR_CODES;

/** A failure that the host can tell by its code: one of the table's, or the device's own. */
export class BrenikError extends Error {
  readonly code: string;

  constructor(code: string, message: string) {
    super(message);
    this.name = 'BrenikError';
    this.code = code;
  }
}

export const TypedError = (code: ErrorCode, message?: string) =>
  new BrenikError(code, message || ERROR_CODES[code]);

export const invalidParameter = (message: string) => TypedError('Method_InvalidParameter', message);

// What the transports, the daemon and the device say, word for word: callers compare against these.
export const WRONG_PREVIOUS_SESSION_ERROR_MESSAGE = 'wrong previous session';
export const INVALID_PIN_ERROR_MESSAGE = 'PIN invalid';
export const LIBUSB_ERROR_MESSAGE = 'LIBUSB_ERROR';
/** Another program holds the USB interface. Browsers change the error's text, but not its name. */
export const WEBUSB_CLAIM_ERROR_NAME = 'NetworkError';
