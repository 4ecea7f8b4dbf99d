/** Splits "host:port"; nothing when the text is anything else. */
export const parseHostAndPort = (address: string): { host: string; port: number } | undefined => {
  const [, host, port] = /^([a-z\d](?:[a-z\d.-]*[a-z\d])?|\[[\da-f:.]+\]):(\d{1,5})$/i.exec(address) ?? [];
  if (!host || !port || Number(port) < 1 || Number(port) > 65_535) return undefined;
  return { host: host.replace(/^\[|\]$/g, ''), port: Number(port) };
};
