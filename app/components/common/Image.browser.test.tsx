/*
 * Checks the picture tables against the real files in a browser: that each listed picture decodes,
 * that `Image` picks the right source set, size and filter, and that homescreens have the pixels
 * their models call for. `load` fetches and decodes a file, and `readHomescreen` builds on it to
 * get at the pixels.
 */
import { THEME, ThemeProvider } from '@orvel/components';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { getHomescreenPath, HOMESCREENS_MODEL_1, HOMESCREENS_MODEL_2 } from '../../tables/HOMESCREENS.ts';
import { type ImageName, PNG_IMAGES, STATIC_PICTURES, SVG_IMAGES } from '../../tables/IMAGES.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import { Image } from './Image.tsx';

/**
 * Put in place before any test loads a picture, since a policy in a meta element doesn't reach
 * back to earlier loads. From here on, a picture from another origin fails to decode.
 */
const policy = document.createElement('meta');
policy.httpEquiv = 'Content-Security-Policy';
policy.content = "img-src 'self' data:";
document.head.append(policy);

/**
 * `decode` rejects for a missing or broken file, and the path is passed along as the message, so a
 * failure in a loop tells which file it was.
 */
const load = async (path: string) => {
  const picture = document.createElement('img');
  picture.src = resolveStaticPath(path);
  await expect(picture.decode(), path).resolves.toBeUndefined();
  return picture;
};

/**
 * Draws the picture at its natural size, so that one array entry is one pixel, row by row from the
 * top left.
 */
const readHomescreen = async (model: 1 | 2, name: string) => {
  const picture = await load(getHomescreenPath(model, name));
  const { width, height } = picture;
  const context = new OffscreenCanvas(width, height).getContext('2d')!;
  context.drawImage(picture, 0, 0);
  return {
    size: [width, height],
    pixels: new Uint32Array(context.getImageData(0, 0, width, height).data.buffer),
  };
};

/**
 * On a little-endian machine the bytes red, green, blue, alpha read as one number with alpha on
 * top: opaque black 0, 0, 0, 255 becomes 0xff000000.
 */
const BLACK = 0xff000000;
const WHITE = 0xffffffff;

test('every name shows a picture', async () => {
  const names = Object.keys({ ...PNG_IMAGES, ...SVG_IMAGES }) as ImageName[];
  const { container } = await render(names.map((name) => <Image key={name} image={name} />));
  const pictures = [...container.querySelectorAll('img')];
  expect(pictures).toHaveLength(names.length);
  for (const picture of pictures) await expect(picture.decode(), picture.src).resolves.toBeUndefined();
  for (const path of Object.values(STATIC_PICTURES)) await load(path);
});

// BACKUP has a double-size file. The next two have none, so the attribute is left out and reads as
// an empty string. `toString` is no picture: nothing is rendered, and the optional chain gives
// undefined.
test.each([
  ['BACKUP', '/static/images/png/Backup.png 1x, /static/images/png/Backup@2x.png 2x'],
  ['CLOUDY', ''],
  ['UNI_ERROR', ''],
  ['toString', undefined],
])('the source set of %s is %j', async (name, sourceSet) => {
  const { container } = await render(<Image image={name as ImageName} />);
  expect(container.querySelector('img')?.srcset).toBe(sourceSet);
});

test.each([
  ['light', 'none'],
  ['dark', THEME.dark.IMAGE_FILTER],
] as const)(
  'a picture fits its container and takes the filter of the %s palette',
  async (palette, filter) => {
    const { container } = await render(
      <ThemeProvider theme={THEME[palette]}>
        <div style={{ width: 50 }}>
          <Image image="WELCOME" width={300} />
        </div>
      </ThemeProvider>,
    );
    expect(getComputedStyle(container.querySelector('img')!)).toMatchObject({ width: '50px', filter });
  },
);

test('the homescreens of the first model have its size and no grey', async () => {
  for (const name of HOMESCREENS_MODEL_1) {
    const { size, pixels } = await readHomescreen(1, name);
    expect(size, name).toEqual([128, 64]);
    expect(new Set(pixels), name).toEqual(new Set(name === 'blank' ? [BLACK] : [BLACK, WHITE]));
  }
});

test('the homescreens of the second model stay inside its disc', async () => {
  // The disc has radius 72 around column 72, row 72. Index 0 is column 0, row 0, about 101.8 away
  // and so outside; index 10440 is the centre, at distance 0.
  const isOutside = (index: number) => Math.hypot((index % 144) - 72, Math.floor(index / 144) - 72) >= 72;
  for (const name of HOMESCREENS_MODEL_2) {
    const { size, pixels } = await readHomescreen(2, name);
    expect(size, name).toEqual([144, 144]);
    expect(new Set(pixels.filter((_, index) => isOutside(index))), name).toEqual(new Set([BLACK]));
  }
});
