/*
 * Draws the homescreens of both models as SVG fragments without a size or background: 128 × 64 in
 * black and white, 144 × 144 in colour. render.ts lays each fragment on black and, for the first
 * model, turns every pixel fully black or white. Within a fragment later strings paint over
 * earlier ones, so black details come after the white shape they cut into. Icons and the font are
 * read while the module loads, and the helpers have to stand above the two tables that call them.
 */
import type { HOMESCREENS_MODEL_1, HOMESCREENS_MODEL_2 } from '../../app/tables/HOMESCREENS.ts';
import {
  box,
  disc,
  fade,
  glyph,
  INK,
  line,
  logo,
  place,
  readDrawing,
  readKitFile,
  ring,
  shape,
  sparkle,
  tag,
  times,
  turn,
} from './shapes.ts';

const { white } = INK;
/**
 * The same black that render.ts puts underneath, so a shape in this colour looks like a hole.
 */
const black = '#000';

/**
 * `y` is the baseline, not the middle: capitals of size 25 around the height of 32 need a `y` of
 * 40. With "start" as anchor, `x` is the left edge instead of the centre, which lines up the two
 * rows of `my_bank`.
 */
const text = (content: string, x: number, y: number, size: number, anchor = 'middle') => {
  // The font travels inside the SVG because an SVG loaded as an image may not fetch other files.
  // With a mere font name the browser would fall back to whatever the machine has, and the result
  // would differ between machines.
  const face = readKitFile('@fontsource/manrope/files/manrope-latin-800-normal.woff2').toString('base64');
  return (
    `<style>@font-face{font-family:Face;src:url(data:font/woff2;base64,${face})}</style>` +
    tag(
      'text',
      { x, y, fill: white, 'font-family': 'Face', 'font-size': size, 'text-anchor': anchor },
      content,
    )
  );
};

/** A white disc with the coin's sign cut out. */
const coin = (symbol: string, x: number, y: number, size: number) =>
  place(x - size / 2, y - size / 2, size / 32, readDrawing(`cryptocurrency-icons/svg/white/${symbol}.svg`));

/**
 * These stay left of x = 26 and right of x = 104. A motif of 58 around x = 64 spans 35 to 93, so
 * the two never touch; a wider subject would run into them.
 */
const STARS =
  sparkle(16, 18, 6, white) +
  sparkle(112, 46, 6, white) +
  box(24, 46, 2, 2, 0, white) +
  box(8, 38, 2, 2, 0, white) +
  box(104, 14, 2, 2, 0, white) +
  box(118, 24, 2, 2, 0, white);

/**
 * A size of 58 on a height of 64 leaves 3 pixels above and below.
 */
const motif = (name: string) => STARS + glyph(name, 'fill', 64, 32, 58, white);

/**
 * The coin takes x from 6 to 50 and the text is centred in the rest at 89. A fourth letter needs
 * smaller type to fit: `ltc` gets 25, `doge` gets 21. `ethereum` and `monacoin` repeat these
 * numbers by hand, as they draw their own sign, so a change here has to be carried over to them.
 */
const ticker = (symbol: string) =>
  coin(symbol, 28, 32, 44) + text(symbol.toUpperCase(), 89, 40, symbol.length > 3 ? 21 : 25);

/**
 * Centred at half the height of the small screen, so it suits the 128 × 64 pictures and not the
 * colour ones.
 */
const bitcoinSign = (x: number, size: number, colour = white) =>
  glyph('currency-btc', 'bold', x, 32, size, colour);

/**
 * Spans the full 128 × 64 and closes along the bottom edge. The black creases of the small picture
 * start in its valleys, at 44 41 and 98 48, and have to move with it. The colour picture enlarges
 * it by 1.2 and hides its foot behind a nearer ridge.
 */
const MOUNTAINS = 'M0 64 30 24l14 17L68 8l30 40 10-12 20 28z';

/** White on black, 128 × 64. A name that is somebody's mark has a motif that belongs to nobody. */
export const MONO_HOMESCREENS: Record<(typeof HOMESCREENS_MODEL_1)[number], string> = {
  original: place(5, 12, 0.71, logo('horizontal', white)),
  blank: '',
  circleweb: times(12, (step) => turn(step * 30, 64, 32, ring(79, 32, 15, white, 1))) + STARS,
  circuit:
    glyph('cpu', 'bold', 64, 32, 48, white) +
    [0, 180]
      .map((angle) =>
        turn(
          angle,
          64,
          32,
          line('M44 26H32L20 12H12M44 38H10M58 52v6H30l-8-6', white, 2),
          disc(10, 12, 4, white),
          disc(8, 38, 4, white),
          disc(20, 51, 4, white),
        ),
      )
      .join(''),
  starweb:
    times(4, (side) =>
      turn(
        side * 90,
        64,
        32,
        times(6, (step) => line(`M64 ${1 + step * 5}L${69 + step * 5} 32`, white, 1)),
      ),
    ) + STARS,
  stars:
    STARS +
    sparkle(60, 30, 20, white) +
    sparkle(88, 18, 9, white) +
    sparkle(84, 50, 5, white) +
    sparkle(38, 52, 4, white),
  bitcoin_b2: ring(64, 32, 27, white, 3) + bitcoinSign(64, 40),
  bitcoin_shade:
    times(16, (row) => box(0, row * 4 + 1, 128, 1, 0, white)) +
    disc(64, 32, 31, black) +
    coin('btc', 64, 32, 54),
  bitcoin_b: bitcoinSign(64, 62),
  bitcoin_full: coin('btc', 21, 32, 34) + text('bitcoin', 42, 40, 23, 'start'),
  bitcat: glyph('cat', 'fill', 40, 32, 56, white) + coin('btc', 94, 32, 38),
  nyancat: motif('rainbow-cloud'),
  coffee: motif('coffee'),
  flower: motif('flower'),
  saturn: motif('planet'),
  jupiter:
    STARS +
    disc(64, 32, 27, white) +
    line('M36 18q28 6 56 0M34 28q30 6 60 0M36 46q28 6 56 0', black, 3) +
    tag('ellipse', { cx: 73, cy: 39.5, rx: 7, ry: 3.5 }),
  comet: motif('meteor'),
  piggy: motif('piggy-bank'),
  honeybadger:
    shape(
      'M14 36q8-14 22-16q30-12 56-2q12 4 24 20q-10-2-16-6l2 22H88l-4-10H56l-4 10H38l2-12q-16 0-26-6z',
      black,
      { stroke: white, 'stroke-width': 2, 'stroke-linejoin': 'round' },
    ) +
    shape('M22 27q6-6 14-7q30-12 56-2q12 4 24 20q-14-7-24-8q-30 4-52-2z', white) +
    disc(27, 33, 2, white),
  dragon:
    shape(
      'M14 24l12-8 2-9 5 8 6-6v11q1 12 11 15L60 4l12 10 20-4-6 10 10 6-20 10q24 10 32-6l-5-1 12-10 2 15-4-1q-8 22-34 16l3 10H70l-2-9H56l-3 9H42l5-12q-14-6-17-21l-14 2z',
      white,
    ) + disc(28, 20, 1.5, black),
  narwal:
    shape(
      'M32 34q2-16 24-16q22 0 36 16q8 2 11-6l-8-10 12 4 10-7-4 14q-4 26-46 26q-37 0-35-21zM37 25 6 8l33 12z',
      white,
    ) +
    disc(46, 34, 2.5, black) +
    line('M34 42q8 4 16 1M62 42q2 8 10 8', black, 2),
  rabbit: motif('rabbit'),
  bunny:
    STARS +
    [-10, 10].map((lean) => turn(lean, 64, 50, box(59 + lean / 3, 2, 11, 36, 5.5, white))).join('') +
    tag('ellipse', { cx: 64, cy: 45, rx: 19, ry: 16, fill: white }) +
    disc(57, 42, 2.5, black) +
    disc(71, 42, 2.5, black) +
    line('M64 48v3m-5 2q3 2 5-2q2 4 5 2', black, 2),
  rooster:
    STARS +
    shape(
      'M34 19l7-3q-4-11 2-9q2-7 6-1q7-3 4 6q5 4 5 14q6 6 14 2q2-22 20-20q-8 3-9 9q10-6 16 3q-9-1-12 5q8 1 8 10q-6-5-11-2q-4 17-22 17q-21 0-21-22q-5-2 0-7z',
      white,
    ) +
    disc(46, 17, 1.5, black) +
    line('M58 48v12h-6M68 48v12h-6', white, 2) +
    line('M54 35q8 10 20 1', black, 2),
  fancy: motif('crown'),
  genesis: motif('cube'),
  my_bank:
    glyph('bank', 'fill', 30, 32, 50, white) +
    text('My', 62, 29, 22, 'start') +
    text('bank', 62, 51, 22, 'start'),
  candle:
    STARS +
    shape('M64 3q12 13 4 19h-8q-8-6 4-19z', white) +
    box(55, 26, 18, 28, 2, white) +
    box(44, 56, 40, 4, 2, white) +
    line('M60 26v10', black, 2),
  ancap: motif('scales'),
  anonymous: motif('detective'),
  mushroom:
    STARS +
    shape('M36 34a28 28 0 0 1 56 0zM58 37h12l3 22H55z', white) +
    disc(52, 24, 4, black) +
    disc(66, 15, 3, black) +
    disc(77, 26, 4, black),
  invader: motif('flying-saucer'),
  mtgox: motif('lifebuoy'),
  electrum: motif('lightning'),
  mycelium: motif('plant'),
  ethereum:
    disc(28, 32, 22, white) +
    shape('M28 15l11 18-11 6-11-6zM17 36l11 6 11-6-11 14z', black) +
    text('ETH', 89, 40, 25),
  litecoin: ticker('ltc'),
  myetherwallet: motif('wallet'),
  zcash: ticker('zec'),
  dash: ticker('dash'),
  bitcoin_cash: ticker('bch'),
  bitcoin_gold: ticker('btg'),
  vertcoin: ticker('vtc'),
  namecoin: ticker('nmc'),
  monacoin: glyph('paw-print', 'fill', 28, 32, 44, white) + text('MONA', 89, 40, 21),
  doge: ticker('doge'),
  digibyte: ticker('dgb'),
  decred: ticker('dcr'),
  multibit: motif('stack'),
  reddit: motif('chats-circle'),
  hacker: motif('terminal-window'),
  polis: motif('city'),
  mountains:
    shape(MOUNTAINS, white) +
    line('M44 41l12 16M98 48l8 10M59 24l6 5 5-5 8 5', black, 2) +
    disc(104, 14, 7, white) +
    sparkle(16, 14, 5, white),
};

/**
 * The disc of radius 70 leaves a margin of 2 on the 144 canvas, and the subject comes last, on top
 * of the faint ring. `coinMedal` finds its subject with a mask, where white shows and black hides:
 * the coin turns black, so the white box appears just through the cut-out sign. That depends on
 * the coin's file spelling its fill `#FFF`, in either case; `#FFFFFF` would become `#000FFF`, a
 * blue that still lets some white through. `mountains` builds its own disc, since its ridges have
 * to be clipped at the edge.
 */
const medal = (colour: string, subject: string) =>
  disc(72, 72, 70, colour) + ring(72, 72, 62, white, 1.5, 0.3) + subject;

/** The coin's white disc, inverted: its sign in white on the coin's colour. */
const coinMedal = (symbol: string, colour: string) =>
  medal(
    colour,
    tag('mask', { id: 'sign' }, disc(72, 72, 58, white), coin(symbol, 72, 72, 120).replace(/#FFF/gi, black)) +
      box(0, 0, 144, 144, 0, white, { mask: 'url(#sign)' }),
  );

/**
 * Three of the stars are dimmed to 0.6, which works here because colour pictures keep their
 * shades; on the small screen the threshold would make them plain white. Both users draw it before
 * the moon or the ridges, so that those cover it.
 */
const NIGHT_SKY =
  sparkle(38, 46, 6, white) +
  sparkle(106, 44, 4, white) +
  fade(0.6, disc(60, 26, 1.5, white), disc(118, 70, 1.5, white), disc(26, 74, 1.5, white));

/** 144 × 144; nothing lies outside the disc that the device shows. */
export const COLOUR_HOMESCREENS: Record<(typeof HOMESCREENS_MODEL_2)[number], string> = {
  default: medal(
    '#1b2a57',
    box(38, 38, 68, 68, 16, INK.blue) + place(46.5, 46.5, 0.9, logo('symbol', white)),
  ),
  btc: coinMedal('btc', '#f7931a'),
  ltc: coinMedal('ltc', '#7c8698'),
  eth: coinMedal('eth', '#627eea'),
  doge: coinMedal('doge', '#c3a634'),
  dash: coinMedal('dash', '#008ce7'),
  xmr: coinMedal('xmr', '#f26822'),
  zec: coinMedal('zec', '#dfa02a'),
  anonymous: medal('#39445e', glyph('detective', 'duotone', 72, 70, 80, white)),
  polis: medal('#7357d8', glyph('city', 'duotone', 72, 68, 78, white)),
  hodl: medal(INK.green, text('HODL', 72, 85, 36)),
  moon: medal('#1b2a57', NIGHT_SKY + glyph('moon', 'fill', 72, 76, 70, '#ffd98a')),
  decred: coinMedal('dcr', '#1fb592'),
  namecoin: coinMedal('nmc', '#186c9d'),
  mountains:
    tag('clipPath', { id: 'disc' }, disc(72, 72, 70, white)) +
    tag(
      'g',
      { 'clip-path': 'url(#disc)' },
      disc(72, 72, 70, '#1b2a57'),
      NIGHT_SKY,
      place(-4, 42, 1.2, shape(MOUNTAINS, INK.sky)),
      shape('M0 120 36 92l30 22 34-26 44 32v24H0z', INK.blue),
    ),
};
