/*
 * Builds SVG pictures as plain strings. Each drawing helper returns the markup of its element, and
 * callers nest them by passing those strings on as children, down to tag, which writes them out. A
 * finished body goes with its size through toSvg, which adds the outer element. Icons and logos
 * come from files, lose their own svg wrapper and are then placed like any other shape.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

export interface Picture {
  width: number;
  height: number;
  body: string;
}

/** Middle tones, which keep their contrast on white and on black, also under the dark palettes' filter. */
export const INK = {
  blue: '#3570f0',
  sky: '#7aa5ff',
  green: '#14a568',
  amber: '#f0a326',
  red: '#e25858',
  slate: '#8893a6',
  paper: '#f7f9fd',
  line: '#c3cde0',
  night: '#0c1428',
  white: '#fff',
};

type Attributes = Record<string, string | number>;

/**
 * Three decimals keep the markup short, and the plus drops trailing zeros: 0.1 + 0.2 becomes 0.3,
 * not 0.300. Strings pass unchanged.
 */
const round = (value: string | number) => (typeof value === 'number' ? +value.toFixed(3) : value);

/**
 * The number of children decides the form, not their content: none gives a self-closing element,
 * while one empty string still gives an opening and a closing tag.
 */
export const tag = (name: string, attributes: Attributes, ...children: string[]) => {
  const list = Object.entries(attributes).map(([key, value]) => ` ${key}="${round(value)}"`);
  return `<${name}${list.join('')}${children.length ? `>${children.join('')}</${name}>` : '/>'}`;
};

export const toSvg = ({ width, height, body }: Picture) =>
  tag('svg', { xmlns: 'http://www.w3.org/2000/svg', width, height, viewBox: `0 0 ${width} ${height}` }, body);

export const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/**
 * Spreading false adds nothing, so a fully opaque disc carries no opacity attribute.
 */
export const disc = (cx: number, cy: number, r: number, fill: string, opacity = 1) =>
  tag('circle', { cx, cy, r, fill, ...(opacity < 1 && { opacity }) });

export const ring = (cx: number, cy: number, r: number, stroke: string, width: number, opacity = 1) =>
  tag('circle', { cx, cy, r, fill: 'none', stroke, 'stroke-width': width, ...(opacity < 1 && { opacity }) });

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  rx: number,
  fill: string,
  more: Attributes = {},
) => tag('rect', { x, y, width, height, rx, fill, ...more });

export const shape = (d: string, fill: string, more: Attributes = {}) => tag('path', { d, fill, ...more });

export const line = (d: string, stroke: string, width: number, more: Attributes = {}) =>
  shape(d, 'none', {
    stroke,
    'stroke-width': width,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
    ...more,
  });

/**
 * SVG applies the scale first and the move second, so x and y count in the units outside: with x 5
 * and scale 2, a child's point at 10 lands at 25.
 */
export const place = (x: number, y: number, scale: number, ...children: string[]) =>
  tag('g', { transform: `translate(${round(x)} ${round(y)}) scale(${round(scale)})` }, ...children);

export const turn = (degrees: number, x: number, y: number, ...children: string[]) =>
  tag('g', { transform: `rotate(${round(degrees)} ${x} ${y})` }, ...children);

export const fade = (opacity: number, ...children: string[]) => tag('g', { opacity }, ...children);

/**
 * Spreads the colours evenly: three get the offsets 0, 0.5 and 1. It takes at least two, as a
 * single one would divide zero by zero.
 */
export const gradient = (id: string, direction: Attributes, ...colours: string[]) =>
  tag(
    'linearGradient',
    { id, ...direction },
    ...colours.map((colour, index) =>
      tag('stop', { offset: index / (colours.length - 1), 'stop-color': colour }),
    ),
  );

/**
 * The path reaches 10 units from its centre, hence the division: a radius of 5 gives a scale of
 * 0.5.
 */
export const sparkle = (x: number, y: number, radius: number, fill: string) =>
  place(x, y, radius / 10, shape('M0-10Q1.5-1.5 10 0Q1.5 1.5 0 10Q-1.5 1.5-10 0Q-1.5-1.5 0-10z', fill));

/**
 * The closing slash makes the folder itself the starting point: relative paths begin in it, and
 * package names are looked up from there.
 */
const { resolve } = createRequire(new URL('../../components/', import.meta.url));

/** A file of the kit or of one of its packages. */
export const readKitFile = (path: string) => readFileSync(resolve(path));

export const readDrawing = (path: string) =>
  readKitFile(path)
    .toString()
    .replace(/<\/?svg[^>]*>/g, '')
    .trim();

type Weight = 'duotone' | 'bold' | 'fill';

/** An icon of the kit's icon set, centred on a point. */
export const glyph = (name: string, weight: Weight, x: number, y: number, size: number, fill: string) => {
  const drawing = readDrawing(`@phosphor-icons/core/${weight}/${name}-${weight}.svg`);
  // Icons are drawn on a field of 256 units. At size 64 the scale is 0.25, and the corner lies 32
  // before the centre on both axes.
  return place(x - size / 2, y - size / 2, size / 256, tag('g', { fill }, drawing.replace('"0.2"', '".3"')));
};

export const logo = (name: string, colour: string) =>
  readDrawing(`./pictures/assets/logo-${name}.svg`).replaceAll('currentColor', colour);
