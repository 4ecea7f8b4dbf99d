/** The longest input of a field, in characters. */
export const MAX_LENGTH = {
  PIN: 9,
  /** In bytes, as the device gets it. */
  PASSPHRASE: 50,
  BTC_MESSAGE: 255,
  ETH_MESSAGE: 255,
  LABEL: 16,
} as const;
