/*
 * Composes the illustrations of the app from devices, cards, windows and glyphs, all as SVG
 * strings. Subjects are drawn around the origin; `scene` then puts them on a stage over a tinted
 * backdrop, and `SCENES` gives each image name its picture. What comes later in a string lies on
 * top, which is why badges and hands follow the things they cover. The pictures are built while
 * the module loads, so helpers have to stand above the tables that use them. films.ts borrows
 * several helpers, so a change to those also alters the videos.
 */
import type { SVG_IMAGES } from '../../app/tables/IMAGES.ts';
import {
  BUTTONS,
  cableAt,
  confirmScreen,
  darkScreen,
  device,
  hand,
  homeScreen,
  type Model,
  pinScreen,
  type Screen,
  signScreen,
  touch,
} from './device.ts';
import { emblem } from './emblems.ts';
import {
  box,
  disc,
  fade,
  glyph,
  INK,
  line,
  logo,
  type Picture,
  place,
  ring,
  shape,
  sparkle,
  tag,
  times,
  turn,
} from './shapes.ts';

/** Translucent, so that it tints whichever palette lies under it. Drawn around the origin. */
export const backdrop = (colour: string) =>
  disc(0, 0, 84, colour, 0.12) +
  // Bad news doesn't sparkle.
  ([INK.red, INK.amber].includes(colour)
    ? ''
    : fade(0.7, sparkle(-94, -46, 7, colour), sparkle(98, 40, 5, colour))) +
  fade(0.4, disc(-102, -22, 2.5, colour), disc(86, -58, 3.5, colour), disc(-80, 60, 3, colour));

/** The subject is drawn around the origin, on a stage of 240 × 180. */
const scene = (subject: string, colour = INK.blue, scale = 1): Picture => ({
  width: 240 * scale,
  height: 180 * scale,
  body: place(120 * scale, 90 * scale, scale, backdrop(colour), subject),
});

/**
 * A stage of 160 × 120 whose subject keeps the coordinates of the large one, as the scale applies
 * to the contents too.
 */
const smallScene = (subject: string, colour = INK.blue) => scene(subject, colour, 2 / 3);

/**
 * The centre is at `x`, `y`. Callers that need another size wrap it in `place` and draw it at 0,
 * 0.
 */
export const badge = (x: number, y: number, name: string, colour: string) =>
  disc(x, y, 21, colour) + glyph(name, 'bold', x, y, 23, INK.white);

/**
 * An emblem has its centre at 50, 50, so moving it by -50 brings it to the origin. It is asked for
 * without a name, which leaves the disc empty for `sign`.
 */
const verdict = (sign: string, colour: string) =>
  smallScene(
    disc(0, 0, 66, colour, 0.16) + place(-50, -50, 1, emblem(undefined, colour).body) + sign,
    colour,
  );

/**
 * Stroked paths around the origin. Further pairs after `M` are straight lines, and a minus sign
 * also separates numbers: this one runs through (-19, 1), (-6, 14) and (20, -13).
 */
const CHECK = line('M-19 1-6 14 20-13', INK.white, 9);
const CROSS = line('M-15-15 15 15M15-15-15 15', INK.white, 9);
const EXCLAMATION = line('M0-21V4', INK.white, 9) + disc(0, 20, 5.5, INK.white);

/**
 * The second model is wider, so its badge sits at 49 instead of 42 to stay on the corner. The
 * colour reaches the backdrop as well, which loses its sparkles for amber and red.
 */
const withBadge = (model: Model, screen: Screen, name: string, colour = INK.blue) =>
  scene(place(0, 0, 0.52, device(model, screen)) + badge(model === 1 ? 42 : 49, 44, name, colour), colour);

const succeeded = (model: Model, screen: Screen) => withBadge(model, screen, 'check', INK.green);

/** Leans like the connect animations, which leaves room for the cable. */
export const leaning = (...parts: string[]) => place(-11, -18, 0.4, turn(-32, 0, 0, ...parts));

/**
 * The arrow is inside `leaning`, so it tilts with the device and points along the cable.
 */
const unplugged = (model: Model, arrow: string) =>
  scene(leaning(cableAt(48, 50), device(model, darkScreen), glyph(arrow, 'bold', 66, 200, 60, INK.blue)));

/**
 * On the first model the finger presses the right button, marked by `touch`; on the second it taps
 * a point of the screen, and the hand alone shows that.
 */
const confirm = (model: Model) => {
  const [x, y] = model === 1 ? BUTTONS.right : [30, 31];
  return scene(
    place(0, -2, 0.52, device(model, confirmScreen), model === 1 ? touch(x, y) : '', hand(x + 9, y + 10)),
  );
};

/**
 * Shared with the films, so that stills and videos show the same screen.
 */
export const bootloaderScreen = signScreen('download-simple');

/**
 * `x` is where the finger is now, and the trail reaches back to -40. The film moves `x` from -40,
 * where the trail has no length, to 36; the still picture stops at 30.
 */
export const swipe = (x: number) =>
  line(`M-40-22H${x}`, INK.sky, 26, { opacity: 0.45 }) + touch(x, -22) + hand(x, -22);

const paper = (x: number, y: number, width: number, height: number) =>
  box(x, y, width, height, 9, INK.paper, { stroke: INK.line, 'stroke-width': 2 });

/** A backup card with two columns of words. */
const card = (rows = 6) =>
  paper(-46, -60, 92, 120) +
  box(-34, -48, 36, 7, 3.5, INK.blue) +
  times(rows * 2, (word) => {
    // Words fill the card row by row, even ones on the left and odd ones on the right. The rows
    // share a height of 84: 6 rows are 14 apart, 10 rows 8.4, so more rows never leave the card.
    const [x, y] = [word % 2 ? 4 : -34, -28 + (Math.floor(word / 2) * 84) / rows];
    // The remainder varies the length from 15 to 23 without chance, so each run draws the same
    // card. The longest word on the right ends at 4 + 7 + 23 = 34, well inside the edge at 46.
    return disc(x + 2, y + 2, 2, INK.sky) + box(x + 7, y, 15 + ((word * 7) % 9), 4, 2, INK.line);
  });

/**
 * Holds the digits that 12, 18, 24 and 404 need. Another number needs its digits added first, as
 * the `!` at the lookups hides a gap from the compiler. Each is a stroke about 20 high around the
 * origin.
 */
const DIGITS: Record<string, string> = {
  0: 'M0-10a7 7 0 0 1 7 7v6a7 7 0 0 1-14 0v-6a7 7 0 0 1 7-7z',
  1: 'M-4-6 2-10v20',
  2: 'M-6-4a6 6 0 1 1 10.5 4L-6 10H7',
  4: 'M4 10v-20L-8 5H8',
  8: 'M0-1a4.5 4.5 0 1 1 .01 0zM0-1a5.5 5.5 0 1 0 .01 0z',
};

/**
 * Rows grow more slowly than the count: 12 gives 6, 18 gives 8 and 24 gives 10. The count has to
 * be a multiple of 3 for whole rows, and the spacing of 15 centres two digits on the disc.
 */
const words = (count: number) =>
  scene(
    card(count / 3 + 2) +
      disc(46, 44, 23, INK.blue) +
      [...`${count}`]
        .map((digit, index) => place(38 + index * 15, 44, 0.85, line(DIGITS[digit]!, INK.white, 3.5)))
        .join(''),
  );

/**
 * `x` and `y` are the centre of a window of 104 × 76. The page for 404 repeats the frame and the
 * dots by hand, so it doesn't follow changes made here.
 */
const appWindow = (x: number, y: number, accent: string) =>
  place(
    x,
    y,
    1,
    paper(-52, -38, 104, 76),
    line('M-51-21H51', INK.line, 2),
    times(3, (dot) => disc(dot * 8 - 41, -29.5, 2.5, accent)),
    box(-41, -10, 42, 7, 3.5, accent),
    box(-41, 5, 70, 5, 2.5, INK.line),
    box(-41, 17, 52, 5, 2.5, INK.line),
  );

/**
 * The cable is drawn first, so that window and device hide its two ends. The badge at x = 13 sits
 * in the middle of its straight lower run, from -22 to 48.
 */
const bridge = (name: string, colour: string) =>
  scene(
    place(
      0,
      -2,
      0.86,
      line('M62 36v12a14 14 0 0 1-14 14h-70a14 14 0 0 1-14-14V20', INK.blue, 4) +
        appWindow(-36, -10, INK.blue) +
        place(62, -8, 0.36, device(2, homeScreen)) +
        place(13, 62, 0.8, badge(0, 0, name, colour)),
    ),
  );

/**
 * Like `verdict`, but the emblem brings its own glyph.
 */
const sign = (name: string) =>
  smallScene(disc(0, 0, 66, INK.blue, 0.16) + place(-50, -50, 1, emblem(name).body));

/**
 * The device at full size with no backdrop. The width follows the model, 152 or 184, and half of
 * it puts the device's origin in the middle.
 */
export const portrait = (model: Model, screen: Screen = homeScreen): Picture => {
  const width = model === 1 ? 152 : 184;
  return { width, height: 280, body: place(width / 2, 140, 1, device(model, screen)) };
};

const CLOUD = 'M-34 34a26 26 0 0 1-3-51.8a36 36 0 0 1 69-6a29 29 0 0 1 1 57.8z';

/**
 * Painted from back to front: sun, small cloud, large cloud. It stays out of `SCENES` because it
 * is saved as a PNG, beside the emblems.
 */
export const CLOUDY = smallScene(
  disc(34, -28, 25, INK.amber) +
    place(-36, -22, 0.6, shape(CLOUD, INK.sky)) +
    place(2, 12, 1, shape(CLOUD, INK.paper, { stroke: INK.line, 'stroke-width': 3 })),
);

/**
 * A pale full ring under a quarter arc from (40, 12) to (68, 40). The turning is part of the SVG
 * itself, so it needs neither script nor stylesheet; the centre 40 40 in `from` and `to` keeps the
 * arc on the ring.
 */
const SPINNER: Picture = {
  width: 80,
  height: 80,
  body:
    ring(40, 40, 28, INK.blue, 6, 0.18) +
    tag(
      'g',
      {},
      line('M40 12a28 28 0 0 1 28 28', INK.blue, 6),
      tag('animateTransform', {
        attributeName: 'transform',
        type: 'rotate',
        from: '0 40 40',
        to: '360 40 40',
        dur: '1s',
        repeatCount: 'indefinite',
      }),
    ),
};

/**
 * The letters are strokes, not text, so the file needs no font.
 */
const SWAPRY_LOGO: Picture = {
  width: 96,
  height: 24,
  body:
    disc(11, 12, 11, INK.slate) +
    glyph('arrows-left-right', 'bold', 11, 12, 14, INK.white) +
    line(
      'M35 8.5c-1.5-2-7-2-7 1c0 3.5 7.5 1.5 7.5 5c0 3-6 3.3-8 .8M39 7.5l2.8 9l3.2-9l3.2 9l2.8-9' +
        'M63 12a4.5 4.5 0 1 0 0 .01M63 7.5v9M67.5 12a4.5 4.5 0 1 1 0 .01M67.5 7.5v14' +
        'M80.5 7.5v9m0-4.5q0-4.5 4-4.5M87 7.5l4 9m3.8-9l-5 12.5q-.6 1.5-2.3 1.5',
      INK.slate,
      2.2,
    ),
};

/**
 * The type demands a picture for each name in `SVG_IMAGES`, so a new name there fails to compile
 * until it is drawn here. The file names come from that table when render.ts writes the pictures.
 */
export const SCENES: Record<keyof typeof SVG_IMAGES, Picture> = {
  RECOVERY_ADVANCED: withBadge(1, pinScreen, 'shield-check'),
  RECOVERY_BASIC: scene(appWindow(0, 0, INK.blue) + badge(50, 36, 'keyboard', INK.blue)),
  FIRMWARE_INIT_1: withBadge(1, signScreen('cpu'), 'arrow-down'),
  FIRMWARE_INIT_2: withBadge(2, signScreen('cpu'), 'arrow-down'),
  FIRMWARE_SUCCESS_1: succeeded(1, signScreen('cpu')),
  FIRMWARE_SUCCESS_2: succeeded(2, signScreen('cpu')),
  ALL_DONE_1: withBadge(1, homeScreen, 'confetti', INK.green),
  ALL_DONE_2: withBadge(2, homeScreen, 'confetti', INK.green),
  BRIDGE_QUESTION: bridge('question-mark', INK.amber),
  BRIDGE_SUCCESS: bridge('check', INK.green),
  CONFRIM_ON_DEVICE_2: confirm(2),
  CREATE_NEW: sign('plus-circle'),
  EXISTING_USER: sign('user-check'),
  MODEL_1: scene(place(0, 0, 0.52, device(1, homeScreen))),
  MODEL_2: scene(place(0, 0, 0.52, device(2, homeScreen))),
  NEW_USER: sign('user-plus'),
  RECOVER_FROM_SEED: scene(card() + badge(46, 44, 'arrow-counter-clockwise', INK.blue)),
  SEED_CARD_SHAMIR: scene(
    [-1, 1, 0].map((side) => place(side * 34, 0, 0.85, turn(side * 12, 0, 40, card()))).join(''),
  ),
  SEED_CARD_SINGLE: scene(card()),
  DEVICE_INITIALIZED_1: succeeded(1, signScreen('wallet')),
  DEVICE_INITIALIZED_2: succeeded(2, signScreen('wallet')),
  PIN_ASK_1: withBadge(1, pinScreen, 'lock-simple-open'),
  PIN_ASK_2: withBadge(2, pinScreen, 'lock-simple-open'),
  PIN_SUCCESS_1: succeeded(1, signScreen('lock-simple')),
  PIN_SUCCESS_2: succeeded(2, signScreen('lock-simple')),
  USED_DEVICE: withBadge(2, homeScreen, 'clock-counter-clockwise', INK.amber),
  WRITING_SEED: scene(card() + badge(46, 44, 'pencil-simple', INK.blue)),
  '12_WORDS': words(12),
  '18_WORDS': words(18),
  '24_WORDS': words(24),
  EMPTY_WALLET: sign('wallet'),
  ANALYTICS: sign('chart-bar'),
  WELCOME: scene(
    place(-38, 6, 0.42, turn(-10, 0, 0, device(1, homeScreen))) +
      place(28, 0, 0.48, turn(8, 0, 0, device(2, homeScreen))),
  ),
  UNI_ERROR: verdict(CROSS, INK.red),
  UNI_SUCCESS: verdict(CHECK, INK.green),
  UNI_WARNING: verdict(EXCLAMATION, INK.amber),
  UNI_EMPTY_PAGE: sign('file-dashed'),
  KUNKNOWN: portrait(2, signScreen('question-mark', INK.slate)),
  K1: portrait(1),
  K2: portrait(2),
  K_BRIDGE_CONFIRM: bridge('hand-tap', INK.blue),
  K_BRIDGE_CHECK: bridge('link-simple', INK.blue),
  SPINNER,
  SET_UP_PIN_DIALOG: withBadge(2, pinScreen, 'lock-simple'),
  ONE_DEVICE_CONFIRM: confirm(1),
  DEVICE_ANOTHER_SESSION: scene(
    place(-20, -28, 0.78, appWindow(0, 0, INK.amber)) +
      place(-36, 26, 0.78, appWindow(0, 0, INK.blue)) +
      place(44, 4, 0.4, device(2, signScreen('hourglass-simple', INK.amber))),
  ),
  CONNECT_DEVICE: unplugged(2, 'arrow-up'),
  404: scene(
    place(
      0,
      0,
      1.4,
      paper(-52, -38, 104, 76),
      line('M-51-21H51', INK.line, 1.5),
      times(3, (dot) => disc(dot * 8 - 41, -29.5, 2.5, INK.sky)),
    ) +
      [...'404']
        .map((digit, index) => place(index * 38 - 38, 12, 1.8, line(DIGITS[digit]!, INK.blue, 3.6)))
        .join(''),
  ),
  HOW_TO_ENTER_BOOTLOADER_MODEL_1: scene(
    leaning(cableAt(48, 50), device(1, darkScreen), touch(...BUTTONS.left), touch(...BUTTONS.right)),
  ),
  HOW_TO_ENTER_BOOTLOADER_MODEL_2: scene(leaning(cableAt(48, 50), device(2, darkScreen), swipe(30))),
  EARLY_ACCESS: emblem('flask'),
  EARLY_ACCESS_DISABLE: emblem('flask', INK.slate),
  DISCONNECT_DEVICE_1: unplugged(1, 'arrow-down'),
  DISCONNECT_DEVICE_2: unplugged(2, 'arrow-down'),
  DEVICE_BOOTLOADER_1: scene(leaning(cableAt(0, 76), device(1, bootloaderScreen))),
  DEVICE_BOOTLOADER_2: scene(leaning(cableAt(0, 76), device(2, bootloaderScreen))),
  DEVICE_READY_1: scene(
    leaning(cableAt(0, 76), device(1, homeScreen)) + badge(50, -30, 'check', INK.green),
    INK.green,
  ),
  DEVICE_READY_2: scene(
    leaning(cableAt(0, 76), device(2, homeScreen)) + badge(54, -30, 'check', INK.green),
    INK.green,
  ),
  COINMARKET_SUCCESS: smallScene(
    place(-62, -62, 1.24, emblem('coins').body) + place(46, 44, 1.25, badge(0, 0, 'check', INK.green)),
  ),
  COINMARKET_WAITING: sign('hourglass-medium'),
  SWAPRY_LOGO,
};

/** Faint rings that leave the middle free, for any palette. */
export const WELCOME_BACKGROUND: Picture = {
  width: 1600,
  height: 1200,
  body:
    times(4, (step) => disc(1560, 1180, 220 + step * 150, INK.blue, 0.028)) +
    times(3, (step) => disc(60, -20, 160 + step * 120, INK.blue, 0.024)),
};

/**
 * Small on purpose of layout alone: render.ts saves it at four times this size.
 */
export const PDF_LOGO: Picture = { width: 164, height: 56, body: logo('orvel', '#1f1f1f') };

/**
 * Has to come after `SCENES`, whose finished welcome picture it reads. Enlarged 2.5 times, the
 * stage of 240 × 180 becomes 600 × 450, which leaves 90 above and below.
 */
export const SOCIAL_CARD: Picture = {
  width: 1200,
  height: 630,
  body:
    box(0, 0, 1200, 630, 0, INK.night) +
    place(100, 245, 2.5, logo('orvel', INK.white)) +
    place(560, 90, 2.5, SCENES.WELCOME.body),
};
