import {
  box,
  disc,
  fade,
  glyph,
  gradient,
  INK,
  line,
  logo,
  place,
  ring,
  shape,
  tag,
  times,
} from './shapes.ts';

export type Model = 1 | 2;

/** Draws what a model's screen shows, around the screen's centre. */
export type Screen = (model: Model) => string;

/** A device is drawn around its centre; its socket ends this far below. */
export const SOCKET_Y = 139;
export const BUTTONS = { left: [-27, 52], right: [27, 52] } as const;
const SCREEN_Y = { 1: -58, 2: -23 };

const bar = (width: number, y: number, opacity: number) =>
  box(-width / 2, y, width, 8, 4, INK.white, { opacity });

export const darkScreen: Screen = () => '';

export const signScreen =
  (name: string, colour = INK.sky): Screen =>
  (model) =>
    model === 1
      ? glyph(name, 'bold', 0, 0, 46, INK.white)
      : glyph(name, 'bold', 0, -22, 70, colour) + bar(80, 32, 0.85) + bar(52, 50, 0.4);

export const homeScreen: Screen = (model) =>
  model === 1
    ? place(-43, -15, 0.52, logo('horizontal', INK.white))
    : box(-36, -56, 72, 72, 17, INK.blue) +
      place(-27, -47, 0.96, logo('symbol', INK.white)) +
      bar(64, 40, 0.85);

export const confirmScreen: Screen = (model) =>
  model === 1
    ? [52, 76, 36].map((width, row) => box(-38, row * 15 - 19, width, 7, 3.5, INK.white)).join('')
    : [64, 100, 80]
        .map((width, row) => box(-50, row * 20 - 64, width, 8, 4, INK.white, { opacity: row ? 0.4 : 0.9 }))
        .join('') +
      box(-56, 32, 52, 44, 11, '#39445e') +
      box(4, 32, 52, 44, 11, INK.green) +
      glyph('x', 'bold', -30, 54, 24, INK.white) +
      glyph('check', 'bold', 30, 54, 28, INK.white);

export const pinScreen: Screen = (model) =>
  model === 1
    ? times(9, (key) => box((key % 3) * 24 - 33, Math.floor(key / 3) * 17 - 23, 18, 12, 3, INK.white))
    : times(4, (digit) => disc(digit * 20 - 30, -60, 5.5, digit < 3 ? INK.white : '#39445e')) +
      times(9, (key) =>
        box((key % 3) * 39 - 55, Math.floor(key / 3) * 38 - 34, 32, 31, 9, key === 5 ? INK.blue : '#39445e'),
      );

const button = ([x, y]: readonly [number, number], sign: string) =>
  disc(x, y, 21, '#181b21') + ring(x, y, 21, '#6a7384', 2) + glyph(sign, 'bold', x, y, 21, '#d5dae3');

/** The light frame is what keeps a small device visible on black. */
export const device = (model: Model, screen: Screen) => {
  const [half, radius] = model === 1 ? [70, 40] : [86, 34];
  return [
    gradient('frame', { x2: 1, y2: 1 }, '#c9d0dc', '#7d8798'),
    gradient('face', { x2: 1, y2: 1 }, '#565d6b', '#2f343e'),
    box(-17, 122, 34, 17, 5, '#8b94a3'),
    box(-half, -137, half * 2, 268, radius, 'url(#frame)'),
    box(6 - half, -131, half * 2 - 12, 256, radius - 6, 'url(#face)'),
    model === 1
      ? box(-52, -92, 104, 68, 11, '#0b0d10') + button(BUTTONS.left, 'x') + button(BUTTONS.right, 'check')
      : box(-66, -111, 132, 176, 16, INK.night) + box(-20, 92, 40, 6, 3, INK.white, { opacity: 0.25 }),
    place(0, SCREEN_Y[model], 1, screen(model)),
  ].join('');
};

/** A plug that points upwards, its tip at the origin, with a cord of the given length that fades out. */
export const cable = (length: number) =>
  [
    tag(
      'linearGradient',
      { id: 'cord', gradientUnits: 'userSpaceOnUse', x2: 0, y1: 80, y2: 80 + length },
      tag('stop', { offset: 0.55, 'stop-color': INK.blue }),
      tag('stop', { offset: 1, 'stop-color': INK.blue, 'stop-opacity': 0 }),
    ),
    box(-6, 80, 12, length, 0, 'url(#cord)'),
    box(-14, 0, 28, 30, 6, '#aab3c2'),
    box(-10, 66, 20, 24, 5, '#2558c9'),
    box(-22, 22, 44, 54, 12, INK.blue),
    line('M-8 42h16M-8 54h16', INK.white, 4, { opacity: 0.55 }),
  ].join('');

/** The cable under a device: plugged in at gap 0. Draw it before the device, which hides the tip. */
export const cableAt = (gap: number, length = 90) => place(0, SOCKET_Y - 22 + gap, 1, cable(length));

/** Marks where a finger presses. */
export const touch = (x: number, y: number, strength = 1) =>
  fade(strength, disc(x, y, 25, INK.sky, 0.4), ring(x, y, 25, INK.sky, 4));

/** A hand whose fingertip is on the given point. */
export const hand = (x: number, y: number) =>
  place(
    x,
    y,
    1,
    tag(
      'g',
      { transform: 'rotate(-28)' },
      shape(
        'M-11 8a11 11 0 0 1 22 0v32a10 10 0 0 1 20 3a10 10 0 0 1 19 5a9 9 0 0 1 18 4v28c0 26-15 42-39 42c-20 0-30-8-39-23l-21-34a10.5 10.5 0 0 1 17-12l3 4z',
        INK.paper,
        { stroke: INK.slate, 'stroke-width': 4, 'stroke-linejoin': 'round' },
      ),
      line('M11 40v16M31 43v15M50 48v12', INK.slate, 4),
    ),
  );
