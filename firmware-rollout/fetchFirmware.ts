export const fetchFirmware = async (url: string): Promise<Uint8Array> => {
  const reply = await fetch(url);
  // The body of an error page must never reach a device.
  if (!reply.ok) throw new Error(`Firmware ${url} can't be fetched: ${reply.status} ${reply.statusText}`);
  return new Uint8Array(await reply.arrayBuffer());
};
