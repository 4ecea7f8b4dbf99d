/*
 * Builds the path of an account from a coin and a zero-based index, and turns paths back into
 * labels that count from 1. Building and labelling share one layout: the account sits in the third
 * element for bitcoin-like coins and XRP, and in the fifth for other coins. Public key labels also
 * work without a coin, from the path alone.
 */
import { CoinInfo } from '../data/index.ts';
import { fromHardened, getPathFromIndex, type Path } from './pathUtils.ts';

const isXrp = ({ shortcut }: CoinInfo.AnyCoinInfo) => ['xrp', 'txrp'].includes(shortcut.toLowerCase());

/** The path of an account: for bitcoin-like coins the account's own, for others that of its one address. */
export const getAccountAddressN = (
  coin: CoinInfo.AnyCoinInfo,
  index: number,
  { purpose = 44 }: { purpose?: number } = {},
): Path => {
  // `purpose` counts for bitcoin-like coins alone; the others stay at 44.
  if (coin.type === 'bitcoin') return getPathFromIndex(purpose, coin.slip44, index);
  return isXrp(coin)
    ? [...getPathFromIndex(44, coin.slip44, index), 0, 0]
    : [...getPathFromIndex(44, coin.slip44, 0), 0, index];
};

/**
 * Hardened or not, an index gives the same number: 2' and 2 both become 3. A missing element
 * counts as index 0, so it gives 1.
 */
const toNumber = (element?: number) => fromHardened(element ?? 0) + 1;

const getAccountKind = (purpose: number, segwit: boolean) => {
  if (purpose === 48) return 'multisig';
  if (purpose === 49 && segwit) return 'segwit';
  // Purpose 84 gets no kind, and neither does 44 on a coin without segwit, where there is nothing
  // to tell it apart from.
  return purpose === 44 && segwit ? 'legacy' : '';
};

export const getAccountLabel = (path: Path, coin: CoinInfo.AnyCoinInfo): string => {
  if (coin.type === 'bitcoin') {
    const kind = getAccountKind(fromHardened(path[0] ?? 0), coin.segwit);
    return `${kind} <span>account #${toNumber(path[2])}</span>`;
  }
  return `account #${toNumber(isXrp(coin) ? path[2] : path[4])}`;
};

const COPAY_IDENTITY = 45342;

const COPAY_KINDS: Record<number, string> = { 44: 'legacy', 48: 'multisig' };

const getKeyKind = (purpose: number, segwit: boolean) => {
  if (purpose === 48) return ' multisig';
  if (purpose === 44 && segwit) return ' legacy';
  return purpose === 84 && segwit ? ' native segwit' : '';
};

export const getPublicKeyLabel = (path: Path, coin?: CoinInfo.BitcoinCoinInfo): string => {
  const purpose = fromHardened(path[0] ?? 0);
  if (purpose === COPAY_IDENTITY) {
    // In `m/45342'/48'/0'/2'` the second element gives "multisig" and the fourth gives account #3.
    const kind = COPAY_KINDS[fromHardened(path[1] ?? 0)] ?? '';
    return `Export Copay ID of ${kind} <span>account #${toNumber(path[3])}</span>`;
  }
  // The account is the third element, so a shorter path has none to show.
  if (path.length < 3) return 'Export public key';
  const name = coin?.label ?? CoinInfo.getCoinName(path);
  // Without a coin segwit counts as false, which leaves "multisig" as the one kind that can
  // appear.
  const kind = getKeyKind(purpose, coin?.segwit ?? false);
  return `Export public key of ${name}${kind} <span>account #${toNumber(path[2])}</span>`;
};
