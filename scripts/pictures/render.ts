// Renders all pictures from their sources; needs Chromium and ffmpeg. The results are committed.
// `npm run pictures -- stills homescreens` renders only the named groups.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readdirSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright';
import { getHomescreenPath } from '../../app/tables/HOMESCREENS.ts';
import { PNG_IMAGES, STATIC_PICTURES, SVG_IMAGES } from '../../app/tables/IMAGES.ts';
import { THEME } from '../../components/theme/THEME.ts';
import { findChromium } from '../../desktop/shell/findChromium.ts';
import { createConnectAnimation } from './connectAnimation.ts';
import { EMBLEMS, emblem } from './emblems.ts';
import { FILMS } from './films.ts';
import { COLOUR_HOMESCREENS, MONO_HOMESCREENS } from './homescreens.ts';
import { CLOUDY, PDF_LOGO, portrait, SCENES, SOCIAL_CARD, WELCOME_BACKGROUND } from './scenes.ts';
import { box, type Picture, toSvg } from './shapes.ts';

/**
 * Paths are relative to the working directory, so the script has to start in the folder that holds
 * `app`, `components` and `content`.
 */
const STATIC = 'app/public/static';
const ANIMATIONS = 'content/animations/assets';
/**
 * Used for sampling the films and for encoding them; with two different rates a film would run too
 * fast or too slow.
 */
const FRAME_RATE = 30;

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();

/**
 * Lets the browser draw the SVG on a transparent canvas and hands the PNG back as text, since
 * `evaluate` returns serialisable values. A density of 4 turns 164 × 56 into 656 × 224 pixels.
 */
const toPng = async (picture: Picture, density = 1) => {
  // This function runs inside the page and can't see variables of the script, so the SVG and the
  // density go in as an argument.
  const url = await page.evaluate(
    async ({ svg, density }) => {
      const image = new Image();
      // Without the encoding, the first "#" of a colour or of a `url(#…)` would end the address
      // and cut the drawing off.
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      // Waits until the image can be painted, and rejects if the SVG is malformed, which stops the
      // run.
      await image.decode();
      const canvas = document.createElement('canvas');
      canvas.width = image.width * density;
      canvas.height = image.height * density;
      canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height);
      return canvas.toDataURL();
    },
    { svg: toSvg(picture), density },
  );
  return Buffer.from(url.split(',')[1]!, 'base64');
};

const prepare = (path: string) => {
  mkdirSync(dirname(path), { recursive: true });
  return path;
};

/** "bitexact" leaves out dates and random ids, so that an unchanged source gives an unchanged file. */
const encode = (frames: Buffer[], options: string, path: string) =>
  execFileSync(
    'ffmpeg',
    [
      ...`-v error -y -f image2pipe -framerate ${FRAME_RATE} -i - ${options} -bitexact`.split(/ +/),
      prepare(join(STATIC, path)),
    ],
    { input: Buffer.concat(frames) },
  );

/**
 * Even a single picture goes through ffmpeg, so that `options` can change its pixel format.
 * `encode` splits the options at blanks, so no single option may contain one. `-update 1` marks
 * the output as one image instead of a numbered series.
 */
const savePng = async (path: string, picture: Picture, density = 1, options = '') =>
  encode([await toPng(picture, density)], `${options} -compression_level 9 -update 1`, path);

const onBlack = (width: number, height: number, body: string): Picture => ({
  width,
  height,
  body: box(0, 0, width, height, 0, '#000') + body,
});

const GROUPS: Record<string, () => Promise<void>> = {
  async stills() {
    for (const [name, picture] of Object.entries(SCENES))
      writeFileSync(
        prepare(join(STATIC, 'images/svg', SVG_IMAGES[name as keyof typeof SCENES])),
        toSvg(picture),
      );
    // The pattern removes the fixed size, so that the place of use decides it. It expects whole
    // numbers, width directly before height; otherwise it silently changes nothing.
    for (const model of [1, 2] as const)
      writeFileSync(
        `components/pictures/assets/device-image-k${model}.svg`,
        toSvg(portrait(model)).replace(/ width="\d+" height="\d+"/, ''),
      );
    for (const [name, file] of Object.entries(PNG_IMAGES)) {
      // The captured digit lands in the second place: `CHECK_2x` gives `CHECK` and "2", while a
      // plain `CHECK` doesn't split and falls back to 1.
      const [base, density = 1] = name.split(/_(\d)x$/);
      await savePng(`images/png/${file}`, { ...EMBLEMS, CLOUDY }[base as keyof typeof EMBLEMS], +density);
    }
    await savePng(STATIC_PICTURES.WELCOME_BACKGROUND, WELCOME_BACKGROUND);
    await savePng(STATIC_PICTURES.PDF_LOGO, PDF_LOGO, 4);
    await savePng(STATIC_PICTURES.SOCIAL_CARD, SOCIAL_CARD);
    await savePng(STATIC_PICTURES.GUIDE_BUG, emblem('bug'));
    await savePng(STATIC_PICTURES.GUIDE_SUGGESTION, EMBLEMS.UNDERSTAND);
  },

  async homescreens() {
    // The device lights every pixel that is not pure black, so there must be no grey.
    const threshold = '-vf format=gray,lut=c0=255*gt(val\\,127) -sws_dither none -pix_fmt monob';
    for (const [name, body] of Object.entries(MONO_HOMESCREENS))
      await savePng(getHomescreenPath(1, name), onBlack(128, 64, body), 1, threshold);
    for (const [name, body] of Object.entries(COLOUR_HOMESCREENS))
      await savePng(getHomescreenPath(2, name), onBlack(144, 144, body), 1, '-pix_fmt rgb24');
  },

  async animations() {
    for (const [model, code] of [
      [1, 'k1'],
      [2, 'ks'],
    ] as const)
      writeFileSync(
        prepare(join(ANIMATIONS, `${code}_connect.json`)),
        JSON.stringify(await createConnectAnimation(model, toPng)),
      );
  },

  async videos() {
    // Converts to the BT.709 matrix and also labels the stream with it; a player that assumed
    // another matrix would shift the colours.
    const colours =
      'scale=out_color_matrix=bt709 -colorspace bt709 -color_primaries bt709 -color_trc iec61966-2-1';
    // Frames are drawn once per film and reused for each palette, because a palette matters just
    // at encoding. A film of 3.2 seconds holds 96 PNGs in memory.
    for (const { file, seconds, draw } of FILMS) {
      const frames: Buffer[] = [];
      for (let frame = 0; frame < seconds * FRAME_RATE; frame++)
        frames.push(await toPng(draw(frame / FRAME_RATE)));
      const { width, height } = draw(0);
      for (const palette of file.includes('*') ? Object.values(THEME) : [THEME.light]) {
        // WebM keeps the transparency; MP4 has none and gets the colour of the palette's boxes.
        const options = file.endsWith('.webm')
          ? `-vf ${colours} -c:v libvpx-vp9 -pix_fmt yuva420p -crf 34 -b:v 0 -cpu-used 4`
          : `-filter_complex color=${palette.BG_WHITE}:${width}x${height}:${FRAME_RATE},format=rgb24[box];[box][0]overlay=shortest=1:format=rgb,${colours} -c:v libx264 -pix_fmt yuv420p -crf 24 -movflags +faststart`;
        encode(frames, options, `videos/onboarding/${file.replace('*', palette.THEME)}`);
      }
    }
  },
};

try {
  const wanted = process.argv.slice(2);
  // Names are looked up one after the other, so a misspelt second name fails after the first group
  // has been written.
  for (const name of wanted.length ? wanted : Object.keys(GROUPS)) {
    const render = GROUPS[name];
    if (!render)
      throw new Error(`There is no group "${name}". Choose from ${Object.keys(GROUPS).join(', ')}.`);
    await render();
  }
} finally {
  // Runs after a failure too; otherwise Chromium could outlive the error.
  await browser.close();
}

/**
 * Measures whole folders, including what earlier runs left there, not just the files of this run.
 */
const sizes = [join(STATIC, 'images'), join(STATIC, 'videos'), ANIMATIONS]
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => statSync(join(folder, file))),
  )
  .filter((entry) => entry.isFile())
  .map(({ size }) => size);
console.log(`${sizes.length} files, ${Math.round(sizes.reduce((sum, size) => sum + size) / 1024)} KiB`);
