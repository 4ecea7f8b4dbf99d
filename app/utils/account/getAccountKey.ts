export const getAccountKey = (descriptor: string, symbol: string, deviceState: string): string =>
  `${descriptor}-${symbol}-${deviceState}`;
