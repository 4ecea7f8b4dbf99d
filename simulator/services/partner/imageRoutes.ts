/*
 * Draws the pictures for providers, coins and payment methods as SVG on request, so no image files
 * are needed. Each route takes a name from the path and looks it up in lists that are built from
 * the partner's own records when the module loads; an unknown name gets NOT_FOUND.
 */
import { NOT_FOUND, type Route, svg } from '../service.ts';
import { ASSETS } from './assets.ts';
import { BUY_PROVIDERS, EXCHANGE_PROVIDERS, VOUCHER_PROVIDER } from './providers.ts';

const SIZE: [number, number] = [32, 32];
const COLOURS = ['#e8892b', '#5b6ee1', '#3d4a57', '#1f9d7a', '#d9a514', '#b04fc4', '#2b93c9', '#d9553f'];
/**
 * The position in this list decides the colour. The eight colours start over after the last, so
 * the ninth name looks like the first.
 */
const PROVIDERS = [...BUY_PROVIDERS, ...EXCHANGE_PROVIDERS, VOUCHER_PROVIDER].map(({ name }) => name);
const TICKERS = ASSETS.map(({ ticker }) => ticker);

const CARD = 'M5 9h22v15H5zM5 14h22M9 20h5';
const BANK = 'M5 13l11-7 11 7zM9 17v5m7-5v5m7-5v5M5 26h22';
/**
 * A Map finds only its own entries, so a path such as "constructor" matches nothing.
 */
const METHODS = new Map([
  ['creditCard', CARD],
  ['bankTransfer', BANK],
  ['SEPA', BANK],
]);

/** The name's first letter on a colour. Names that are spelt otherwise than in the records have no picture. */
const drawBadge = (names: string[], name: string, radius: number) =>
  names.includes(name)
    ? svg(
        SIZE,
        `<rect width="32" height="32" rx="${radius}" fill="${COLOURS[names.indexOf(name) % COLOURS.length]}"/>
<text x="16" y="22.5" text-anchor="middle" font-family="sans-serif" font-size="18" font-weight="700" fill="#fff">${name[0]!.toUpperCase()}</text>`,
      )
    : NOT_FOUND;

const drawMethod = (path: string | undefined) =>
  path
    ? svg(
        SIZE,
        `<path d="${path}" fill="none" stroke="#808a94" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/>`,
      )
    : NOT_FOUND;

/**
 * On a picture 32 wide, a radius of 8 gives providers a rounded square and one of 16 gives coins a
 * full circle.
 */
export const imageRoutes: Route[] = [
  ['GET', /^\/images\/exchange\/(.+)\.svg$/, ({ params }) => drawBadge(PROVIDERS, params[0]!, 8)],
  ['GET', /^\/images\/coins\/orvel\/(.+)\.svg$/, ({ params }) => drawBadge(TICKERS, params[0]!, 16)],
  [
    'GET',
    /^\/images\/paymentMethods\/orvel\/(.+)\.svg$/,
    ({ params }) => drawMethod(METHODS.get(params[0]!)),
  ],
];
