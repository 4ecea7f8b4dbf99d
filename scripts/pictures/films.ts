/*
 * Describes short films as functions from a moment in seconds to a picture, which render.ts
 * samples frame by frame. No frame depends on an earlier one: positions and opacities follow from
 * the time through `ease`, so a moment can be drawn again and come out the same. The stages of a
 * film overlap because each has its own start and end on that clock.
 */
import {
  BUTTONS,
  cableAt,
  darkScreen,
  device,
  homeScreen,
  type Model,
  type Screen,
  touch,
} from './device.ts';
import { backdrop, badge, bootloaderScreen, leaning, swipe } from './scenes.ts';
import {
  box,
  disc,
  fade,
  gradient,
  INK,
  line,
  logo,
  type Picture,
  place,
  readDrawing,
  ring,
  sparkle,
  tag,
  times,
  turn,
} from './shapes.ts';

export interface Film {
  /** "*" stands for the name of a palette. */
  file: string;
  /**
   * Multiplied by the frame rate: 2.2 seconds at 30 frames a second make 66 frames, the last one
   * drawn at 65/30.
   */
  seconds: number;
  /**
   * Has to keep one width and height throughout, as the encoder takes the size from `draw(0)`.
   */
  draw: (second: number) => Picture;
}

/** Rises from 0 to 1 between two moments, and slows into its end. */
const ease = (second: number, from: number, to: number) =>
  1 - (1 - Math.min(1, Math.max(0, (second - from) / (to - from)))) ** 3;

/**
 * Puts the origin in the middle and makes the side 220 units long, so parts use -110 to 110
 * whatever the pixel size. A side of 440 doubles them.
 */
const square = (side: number, ...parts: string[]): Picture => ({
  width: side,
  height: side,
  body: place(side / 2, side / 2, side / 220, ...parts),
});

/**
 * Fades what the screen shows and leaves the device's body opaque. The result is a `Screen` again,
 * so `device` takes it like any other.
 */
const appearing =
  (screen: Screen, opacity: number): Screen =>
  (model) =>
    fade(opacity, screen(model));

const CONFETTI_COLOURS = [INK.blue, INK.green, INK.amber, INK.sky];

/**
 * The device rises until 0.8, its screen lights up from 0.5 to 1, and badge and confetti start at
 * 0.9. After 2 nothing moves, which leaves a short rest at the end.
 */
const success = (model: Model) => (second: number) => {
  const arrived = ease(second, 0, 0.8);
  const burst = ease(second, 0.9, 2);
  // The sine is 0 at both ends, so the badge overshoots and settles at exactly 1. At 1.3 the first
  // term is 1 and the sine adds 0.25 × 0.38, about 1.1 in total.
  const popped = ease(second, 0.9, 1.3) + 0.25 * Math.sin(Math.PI * ease(second, 0.9, 1.7));
  const confetti = times(14, (piece) => {
    const colour = CONFETTI_COLOURS[piece % 4]!;
    // Pieces fly from 40 to 92, 104 or 98 units out, for sparkles, dots and strips in turn, which
    // stays inside the 110 of `square`.
    const y = -(40 + (52 + ((piece * 5) % 3) * 6) * burst);
    const shapes = [
      sparkle(0, y, 5, colour),
      disc(0, y, 2.2, colour),
      turn(burst * 140, 0, y, box(-3.5, y - 1.3, 7, 2.6, 1.3, colour)),
    ];
    return turn(piece * (360 / 14) + 10, 0, 0, shapes[piece % 3]!);
  });
  return square(
    720,
    disc(0, 0, 82 * (0.7 + 0.3 * arrived), INK.blue, 0.12 * arrived),
    disc(0, 0, 62 * (0.7 + 0.3 * arrived), INK.blue, 0.08 * arrived),
    fade(burst, confetti),
    fade(
      arrived,
      place(0, 16 * (1 - arrived), 0.5, device(model, appearing(homeScreen, ease(second, 0.5, 1)))),
    ),
    place(model === 1 ? 38 : 45, 44, popped * 0.9, badge(0, 0, 'check', INK.green)),
  );
};

/** A foil of 120 × 72 around the origin, whose colours shift as `phase` goes from -1 to 1. */
const seal = (phase: number) => {
  // The foil's colours slide one way and the print's the other. The ids are fixed and `hologram`
  // draws two seals in one picture, so both need the same phase: then their definitions are equal
  // and it doesn't matter which one a reference finds.
  const shift = phase * 0.45;
  return [
    gradient(
      'foil',
      { x1: shift - 0.3, x2: shift + 1.3, y2: 0.7 },
      '#9fe8ff',
      '#c9b3ff',
      '#ffc2e2',
      '#fff0b3',
      '#a8f5d0',
      '#9fc4ff',
    ),
    gradient('print', { x1: -shift, x2: 1 - shift, y2: 1 }, '#2558c9', '#7d4fe0', '#0e8f8a'),
    tag('clipPath', { id: 'seal' }, box(-60, -36, 120, 72, 9, INK.white)),
    tag(
      'g',
      { 'clip-path': 'url(#seal)' },
      box(-60, -36, 120, 72, 0, 'url(#foil)'),
      times(12, (step) => ring(0, -8, 22 + step * 5, INK.white, 0.7, 0.6)),
      place(
        -19,
        -28,
        38 / 256,
        tag('g', { fill: 'url(#print)' }, readDrawing('./pictures/assets/hologram.svg')),
      ),
      place(-27, 10, 0.325, logo('horizontal', '#2b3f8f')),
      turn(
        22,
        0,
        0,
        box(phase * 85 - 11, -70, 22, 140, 0, INK.white, { opacity: 0.35 }),
        box(phase * 85 + 15, -70, 5, 140, 0, INK.white, { opacity: 0.35 }),
      ),
    ),
    box(-56, -32, 112, 64, 6, 'none', { stroke: INK.white, 'stroke-opacity': 0.8 }),
  ].join('');
};

/**
 * Length of the film and period of its sine at once. If they differed, the loop would jump.
 */
const HOLOGRAM_SECONDS = 4;

/** The seal over the socket, and beside it the same under a lens. It ends where it began, so that it loops. */
const hologram =
  (model: Model) =>
  (second: number): Picture => {
    const phase = Math.sin((2 * Math.PI * second) / HOLOGRAM_SECONDS);
    // The small ring has to follow the seal on the device: 192 + 118 × 1.08 gives its centre at
    // about 319.
    return {
      width: 800,
      height: 400,
      body: [
        box(0, 0, 800, 400, 0, '#16213f'),
        disc(200, 200, 168, INK.blue, 0.14),
        place(200, 192, 1.08, device(model, darkScreen), place(0, 118, 0.6, seal(phase))),
        ring(200, 319, 54, INK.sky, 2.5),
        line('M252 304 414 246', INK.sky, 2.5),
        disc(565, 200, 158, '#222f55'),
        ring(565, 200, 158, INK.sky, 2.5),
        place(565, 200, 2.05, turn(phase * 3, 0, 0, seal(phase))),
      ].join(''),
    };
  };

/** The cable goes in while the fingers do what `gesture` draws; then the screen lights up. */
const plugging =
  (model: Model, screen: Screen, gesture: (second: number) => string = () => '') =>
  (second: number) =>
    square(
      440,
      backdrop(INK.blue),
      leaning(
        cableAt(56 * (1 - ease(second, 0.9, 1.6))),
        device(model, appearing(screen, ease(second, 2, 2.4))),
        fade(ease(second, 0.2, 0.6) - ease(second, 2, 2.4), gesture(second)),
      ),
    );

/**
 * A name with "*" is encoded once for each palette; the holograms paint their own background and
 * need one file. Gestures show from 0.2 and are gone by 2.4, so a movement such as the swipe, from
 * 0.7 to 2, has to fit between.
 */
export const FILMS: Film[] = [
  { file: 'k1_success_*.webm', seconds: 2.2, draw: success(1) },
  { file: 'ks_success_*.webm', seconds: 2.2, draw: success(2) },
  { file: 'k1_hologram.webm', seconds: HOLOGRAM_SECONDS, draw: hologram(1) },
  { file: 'ks_hologram.webm', seconds: HOLOGRAM_SECONDS, draw: hologram(2) },
  { file: 'k1_normal_*.mp4', seconds: 3.2, draw: plugging(1, homeScreen) },
  {
    file: 'k1_bootloader_*.mp4',
    seconds: 3.2,
    draw: plugging(1, bootloaderScreen, () => touch(...BUTTONS.left)),
  },
  {
    file: 'k1_bootloader_two_buttons_*.mp4',
    seconds: 3.2,
    draw: plugging(1, bootloaderScreen, () => touch(...BUTTONS.left) + touch(...BUTTONS.right)),
  },
  {
    file: 'ks_bootloader_*.mp4',
    seconds: 3.2,
    draw: plugging(2, bootloaderScreen, (second) => swipe(-40 + 76 * ease(second, 0.7, 2))),
  },
];
