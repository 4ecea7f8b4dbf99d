/** Deployment settings: reserved names until the makers name real ones. */
export const MAKERS_DOMAIN = 'vexlon.example';
/** Where the page asks for the same while Tor is on. */
export const MAKERS_ONION = 'vexlon.onion';
/** The demo has another, so that it and the real program refuse each other's daemon. */
export const APP_ORIGIN = typeof __DEMO__ === 'object' ? __DEMO__.origin : `https://orvel.${MAKERS_DOMAIN}`;
export const CRASH_REPORTS_HOST = 'ingest.crash-reports.example';
export const VOUCHER_DOMAIN = 'voucher.example';
export const PARTNER_WALLET_DOMAIN = 'partner-wallet.example';
export const UPSTREAM_DOMAIN = 'upstream.example';
export const TRADE_DOMAIN = 'swapry.example';
