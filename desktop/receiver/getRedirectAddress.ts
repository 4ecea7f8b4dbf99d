/** One segment of a path that a partner sends back. */
const SEGMENT = '[^/?#]+';
/** The mark behind the account's number is the page's to check. */
const ACCOUNT = `${SEGMENT}/${SEGMENT}/\\d+(?:-[\\da-f]+)?`;
const REQUEST = `q[cf]/${SEGMENT}/${SEGMENT}/${SEGMENT}/${SEGMENT}`;

/** The returns that the redirect page can read. */
const PATTERNS = [
  `offers/${ACCOUNT}/${REQUEST}`,
  `sell-offers/${ACCOUNT}/${REQUEST}(?:/${SEGMENT}){0,3}`,
  `detail/${ACCOUNT}/${SEGMENT}`,
];

const RETURN = new RegExp(`^/coinmarket-redirect/(${PATTERNS.join('|')})(?:\\?.*)?$`, 's');

/**
 * The page's address for a partner's return, or nothing when the return is none of ours: anyone can send the user's
 * browser to the receiver. What a partner appended as a query is dropped.
 */
export const getRedirectAddress = (src: string, path: string): string | undefined => {
  const [, route] = RETURN.exec(path.replace('#', '')) ?? [];
  if (!route || route.split('/').some((segment) => /^(?:\.|%2e)+$/i.test(segment))) return undefined;
  return `${src.replace(/\/$/, '')}/coinmarket-redirect#${route}`;
};

/** Whether a window at this address shows the buy detail of the account to which the return leads. */
export const showsBuyDetail = (address: string, path: string): boolean => {
  const [, , kind, symbol, accountType, account = ''] = path.split('/');
  if (kind !== 'detail' || !URL.canParse(address)) return false;
  const { pathname, hash } = new URL(address);
  if (pathname.replace(/\/$/, '') !== '/accounts/coinmarket/buy/detail') return false;
  // The first normal bitcoin account is the page's default, and an account's type is when it is normal.
  const [shownSymbol = 'btc', shownIndex = '0', shownType = 'normal'] = hash
    .replace(/^#\/?/, '')
    .split('/')
    .filter(Boolean);
  return shownSymbol === symbol && shownIndex === account.split('-')[0] && shownType === accountType;
};
