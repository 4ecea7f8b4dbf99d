/** Each of the two signature bytes of a USB frame: "#". */
export const MESSAGE_HEADER_BYTE = 0x23;
/** Signature, type id and length of a USB frame. */
export const HEADER_SIZE = 2 + 2 + 4;
/** Bytes of a frame in one USB report. */
export const BUFFER_SIZE = 63;

export const DEFAULT_URL = 'http://127.0.0.1:21325';
export const DEFAULT_VERSION_URL = 'http://localhost/static/connect/data/bridge/latest.txt';
