/**
 * Lists the application's pages with their paths, and derives the types of route and application
 * names from the rows. Rows of the wallet and of foreground applications spread shared fields, so
 * a change to those constants reaches all of them at once. A path that is the beginning of
 * another, such as '/accounts' or '/accounts/coinmarket/buy', is marked exact; otherwise it would
 * also match the pages below it.
 */
export const WALLET_ROUTE_PARAMS = ['symbol', 'accountIndex', 'accountType'] as const;
/**
 * The parameter that most foreground rows take.
 */
export const FOREGROUND_APP_PARAMS = ['cancelable'] as const;

/**
 * The union of both lists, so a row can't name a parameter that neither of them has.
 */
export type RouteParamName = (typeof WALLET_ROUTE_PARAMS | typeof FOREGROUND_APP_PARAMS)[number];

/**
 * The shape that rows are checked against. Its name and app are plain strings, because the exact
 * names are derived from the rows afterwards.
 */
interface RouteRow {
  name: string;
  /** The path of the page's address. */
  pattern: string;
  /** The application that the route belongs to. */
  app: string;
  /** The whole path must be equal, not only its beginning. */
  exact?: true;
  /** Shown above the page behind it, and locks the router while it is open. */
  isForegroundApp?: true;
  /** Hides the page behind it. */
  isFullscreenApp?: true;
  /**
   * Absent for a page that takes none, such as the dashboard.
   */
  params?: readonly RouteParamName[];
}

/**
 * Brings the app as well, so its rows name none. The redirect page belongs to the wallet too,
 * although its path isn't below '/accounts'.
 */
const wallet = { app: 'wallet', params: WALLET_ROUTE_PARAMS } as const;
/**
 * Brings no app: each of its rows names its own. Onboarding doesn't spread it and sets the flag by
 * itself, and so takes no "cancelable".
 */
const foreground = { isForegroundApp: true, params: FOREGROUND_APP_PARAMS } as const;

// biome-ignore format: one row a line
const ROWS = [
  { name: 'orvel-start', pattern: '/start', app: 'start' },
  { name: 'orvel-index', pattern: '/', app: 'dashboard', exact: true },
  { name: 'orvel-version', pattern: '/version', app: 'version', ...foreground },
  { name: 'orvel-bridge', pattern: '/bridge', app: 'bridge', ...foreground },
  { name: 'orvel-udev', pattern: '/udev', app: 'udev', ...foreground },
  { name: 'orvel-switch-device', pattern: '/switch-device', app: 'switch-device', ...foreground },
  { name: 'onboarding-index', pattern: '/onboarding', app: 'onboarding', isForegroundApp: true, isFullscreenApp: true },
  { name: 'settings-index', pattern: '/settings', app: 'settings', exact: true },
  { name: 'settings-debug', pattern: '/settings/debug', app: 'settings' },
  { name: 'settings-device', pattern: '/settings/device', app: 'settings' },
  { name: 'settings-coins', pattern: '/settings/coins', app: 'settings' },
  { name: 'recovery-index', pattern: '/recovery', app: 'recovery', ...foreground },
  { name: 'backup-index', pattern: '/backup', app: 'backup', ...foreground },
  { name: 'firmware-index', pattern: '/firmware', app: 'firmware', ...foreground },
  { name: 'firmware-custom', pattern: '/firmware-custom', app: 'firmware-custom', ...foreground },
  { name: 'wallet-index', pattern: '/accounts', exact: true, ...wallet },
  { name: 'wallet-send', pattern: '/accounts/send', ...wallet },
  { name: 'wallet-receive', pattern: '/accounts/receive', ...wallet },
  { name: 'wallet-sign-verify', pattern: '/accounts/sign-verify', ...wallet },
  { name: 'wallet-coinmarket-buy', pattern: '/accounts/coinmarket/buy', exact: true, ...wallet },
  { name: 'wallet-coinmarket-exchange', pattern: '/accounts/coinmarket/exchange', exact: true, ...wallet },
  { name: 'wallet-coinmarket-spend', pattern: '/accounts/coinmarket/spend', ...wallet },
  { name: 'wallet-coinmarket-sell', pattern: '/accounts/coinmarket/sell', exact: true, ...wallet },
  { name: 'wallet-coinmarket-buy-offers', pattern: '/accounts/coinmarket/buy/offers', ...wallet },
  { name: 'wallet-coinmarket-sell-offers', pattern: '/accounts/coinmarket/sell/offers', ...wallet },
  { name: 'wallet-coinmarket-exchange-offers', pattern: '/accounts/coinmarket/exchange/offers', ...wallet },
  { name: 'wallet-coinmarket-buy-detail', pattern: '/accounts/coinmarket/buy/detail', ...wallet },
  { name: 'wallet-coinmarket-sell-detail', pattern: '/accounts/coinmarket/sell/detail', ...wallet },
  { name: 'wallet-coinmarket-exchange-detail', pattern: '/accounts/coinmarket/exchange/detail', ...wallet },
  { name: 'wallet-coinmarket-redirect', pattern: '/coinmarket-redirect', ...wallet },
  { name: 'wallet-details', pattern: '/accounts/details', ...wallet },
  { name: 'wallet-tokens', pattern: '/accounts/tokens', ...wallet },
  { name: 'passwords-index', pattern: '/passwords', app: 'passwords' },
  { name: 'portfolio-index', pattern: '/portfolio', app: 'portfolio' },
  { name: 'notifications-index', pattern: '/notifications', app: 'notifications' },
] as const satisfies readonly RouteRow[];

/**
 * A new row extends this by itself, since "as const" keeps the names literal.
 */
export type RouteName = (typeof ROWS)[number]['name'];
/** "unknown" where no route matches. */
export type AppName = (typeof ROWS)[number]['app'] | 'unknown';
/**
 * The rows whose flag is literally true, whether it was spread in or written out, so onboarding is
 * among them.
 */
type ForegroundRow = Extract<(typeof ROWS)[number], { isForegroundApp: true }>;
/**
 * Route and application names differ: the row 'recovery-index' gives 'recovery-index' here and
 * 'recovery' in the next type.
 */
export type ForegroundRouteName = ForegroundRow['name'];
export type ForegroundAppName = ForegroundRow['app'];
/**
 * A row with its name and app narrowed to the known ones. The app may also be "unknown", though no
 * row in the list has that.
 */
export type Route = Omit<RouteRow, 'name' | 'app'> & { name: RouteName; app: AppName };

/** The application's screens. */
export const ROUTES: readonly Route[] = ROWS;
