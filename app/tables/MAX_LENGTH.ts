/** The longest input of a field, in characters. */
export const MAX_LENGTH = {
  PIN: 9,
  /** In bytes, as the device gets it. */
  PASSPHRASE: 50,
  BTC_MESSAGE: 255,
  ETH_MESSAGE: 255,
  ADDRESS: 100,
  LABEL: 16,
  AMOUNT: 255,
  FIAT: 255,
  OP_RETURN: 255,
  ETH_DATA: 255,
  BTC_LOCKTIME: 10,
  XRP_DESTINATION_TAG: 10,
} as const;
