/** Deployment settings: reserved names until the makers name real ones. */
export const MAKERS_DOMAIN = 'vexlon.example';
export const APP_ORIGIN = `https://orvel.${MAKERS_DOMAIN}`;
export const VOUCHER_DOMAIN = 'voucher.example';
export const PARTNER_WALLET_DOMAIN = 'partner-wallet.example';
export const UPSTREAM_DOMAIN = 'upstream.example';
export const TRADE_DOMAIN = 'swapry.example';
