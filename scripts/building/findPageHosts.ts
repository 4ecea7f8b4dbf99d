/** The hosts that a build's settings and the core's configuration have the page ask. */
export const findPageHosts = (config: string, crashReportDsn = ''): string[] => {
  const addresses = [crashReportDsn, ...(config.match(/https?:\/\/[^"]+/g) ?? [])];
  const hosts = addresses.flatMap((address) => (URL.canParse(address) ? [new URL(address).hostname] : []));
  return [...new Set(hosts)];
};
