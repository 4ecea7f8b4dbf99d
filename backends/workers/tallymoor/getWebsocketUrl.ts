/** An indexer is configured by the address of its page; its socket lies beside it. */
export const getWebsocketUrl = (url: string): string => {
  const address = url.replace(/^http/, 'ws');
  if (address.endsWith('/websocket')) return address;
  return address.endsWith('/') ? `${address}websocket` : `${address}/websocket`;
};
