/**
 * Collects the outside addresses under keys, so that screens name a key and not an address. Most
 * entries are built from the hosts below, and a change of host moves all of those at once. The
 * shop and Orvel addresses are written out in full, so they don't follow a change of HOME.
 * ONION_HOSTS is keyed by the bare domain: for a subdomain such as wiki.vexlon.example, a direct
 * lookup finds nothing, and the caller has to match the end of the host.
 */
const HOME = 'https://vexlon.example';
const WIKI = 'https://wiki.vexlon.example';
const BLOG = 'https://blog.vexlon.example';
/**
 * The commit and release entries built on it end with a slash, so what is appended to them must
 * not begin with one.
 */
const CODE = 'https://code.vexlon.example';
/**
 * The only base that ends with a slash; a path is joined to it without another.
 */
const DATA = 'https://data.vexlon.example/';
/**
 * Two keys share it, SKIP_URL and WALLET_URL.
 */
const WALLET = 'https://wallet.vexlon.example';

/** The pages outside of the application that its screens link to, by key. */
export const URLS = {
  BCH_ADDRESS_INFO_URL: `${WIKI}/bitcoin_cash_addresses`,
  BLOG_URL: BLOG,
  BRIDGE_CHANGELOG_URL: `${CODE}/bridge/changelog`,
  CHANGELOG_URL: `${CODE}/firmware/changelog`,
  DRY_RUN_URL: `${WIKI}/dry-run_recovery`,
  FAILED_BACKUP_URL: `${WIKI}/failed_backup`,
  FIRMWARE_BINARIES_URL: `${CODE}/firmware/binaries`,
  FIRMWARE_COMMIT_URL: `${CODE}/firmware/commit/`,
  LTC_ADDRESS_INFO_URL: `${BLOG}/litecoin_addresses`,
  PASSPHRASE_URL: `${WIKI}/passphrase`,
  PASSWORD_MANAGER_URL: `${HOME}/passwords`,
  PIN_MANUAL_URL: `${WIKI}/manual/pin`,
  RECOVERY_MODEL_ILVAR_URL: `${WIKI}/manual/recovery_ilvar`,
  QUANDRAVALE_URL: 'https://quandravale.example',
  SEED_MANUAL_URL: `${WIKI}/recovery_seed`,
  SHOP_URL: 'https://shop.vexlon.example',
  SKIP_URL: WALLET,
  QV_SIGNING_KEY: 'https://quandravale.example/security/signing-key.asc',
  SOCIAL_FACEBOOK_URL: 'https://facebook.example/vexlon',
  SOCIAL_TWITTER_URL: 'https://twitter.example/vexlon',
  ORVEL_COMMIT_URL: `${CODE}/orvel/commit/`,
  ORVEL_ISSUE_URL: `${CODE}/orvel/issues/new`,
  ORVEL_RELEASE_URL: `${CODE}/orvel/releases/tag/`,
  ORVEL_URL: 'https://orvel.vexlon.example',
  SUPPORT_URL: `${HOME}/support`,
  TOR_PROJECT_URL: 'https://www.torproject.org/',
  TOS_SWAPRY_URL: 'https://swapry.example/terms.pdf',
  TOS_URL: `${HOME}/terms.pdf`,
  BRENIK_COINS_URL: `${HOME}/coins`,
  BRENIK_DATA_URL: DATA,
  BRENIK_PACKAGING_URL: `${WIKI}/packaging`,
  BRENIK_RESELLERS_URL: `${HOME}/resellers`,
  BRENIK_URL: HOME,
  TROUBLESHOOTER_URL: `${HOME}/support/technical`,
  USER_MANUAL_URL: `${WIKI}/manual`,
  WALLET_ACCESS_URL: `${HOME}/support/wallet_access`,
  WALLET_URL: WALLET,
  WIKI_ACCOUNT_BIP44_URL: `${WIKI}/accounts/p2pkh`,
  WIKI_ACCOUNT_BIP49_URL: `${WIKI}/accounts/p2sh`,
  WIKI_ACCOUNT_BIP84_URL: `${WIKI}/accounts/bech32`,
  WIKI_ACCOUNT_BIP86_URL: `${WIKI}/accounts/taproot`,
  WIKI_ADVANCED_RECOVERY: `${WIKI}/manual/advanced_recovery`,
  WIKI_FW_DOWNGRADE: `${WIKI}/firmware_downgrade`,
  WIKI_HOW_TO_RUN: `${WIKI}/how_to_run`,
  WIKI_QR_CODE: `${WIKI}/qr_code`,
  WIKI_TOR: `${WIKI}/glossary/tor`,
  WIKI_UDEV_RULES: `${WIKI}/udev_rules`,
  WIKI_URL: WIKI,
  WIKI_XPUB_URL: `${WIKI}/manual/xpub`,
  XRP_MANUAL_URL: `${WIKI}/xrp`,
} as const;

/**
 * Follows the table by itself: a removed entry turns each use of its key into a type error.
 */
export type UrlKey = keyof typeof URLS;

/** The onion hosts that serve the same paths as our domains. */
export const ONION_HOSTS: Record<string, string> = {
  'vexlon.example': 'vexlon.onion',
  'tallymoor.example': 'tallymoor.onion',
};
