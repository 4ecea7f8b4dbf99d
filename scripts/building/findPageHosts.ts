interface CoreConfig {
  assets: { url: string }[];
  messages?: { json: string }[];
}

/** The hosts that a build's settings and the core's configuration have the page ask. */
export const findPageHosts = (config: string, crashReportDsn = ''): string[] => {
  // Its other addresses are pages for the user's own browser.
  const { assets, messages = [] }: CoreConfig = JSON.parse(config);
  const addresses = [crashReportDsn, ...assets.map(({ url }) => url), ...messages.map(({ json }) => json)];
  const hosts = addresses.flatMap((address) => (URL.canParse(address) ? [new URL(address).hostname] : []));
  return [...new Set(hosts)];
};
