/*
 * Builds a Lottie document as a plain object from two drawings that `toPng` renders and that are
 * embedded as data URLs. Both image layers have the same invisible parent, which places, scales
 * and turns them by -45 degrees. The device stands still while the cable moves along the parent's
 * vertical axis, and so diagonally on the canvas. The order of the pictures matters: their index
 * gives the image ids by which the layers find them.
 */
import { cable, darkScreen, device, type Model } from './device.ts';
import { type Picture, place } from './shapes.ts';

type Point = [number, number];

interface Layout {
  name: 'K1' | 'KS';
  position: Point;
  scale: number;
  pictureScale: number;
  deviceSize: Point;
  /**
   * Half the size of the cable's picture, which makes the anchor its centre: 55.5 and 232.5 give
   * 111 by 465.
   */
  cableAnchor: Point;
  /** The frame at which the cable starts to move, and its way. */
  slide: { start: number; from: number; to: number };
}

const LAYOUTS: Record<Model, Layout> = {
  1: {
    name: 'K1',
    position: [245, 254],
    scale: 148,
    pictureScale: 90.106,
    deviceSize: [312, 617],
    cableAnchor: [55.5, 232.5],
    slide: { start: 12, from: 419, to: 317 },
  },
  2: {
    name: 'KS',
    position: [284, 286],
    scale: 151,
    pictureScale: 72.871,
    deviceSize: [410, 650],
    cableAnchor: [53, 333.5],
    slide: { start: 13, from: 427, to: 308 },
  },
};

const still = (k: number | number[], ix: number) => ({ a: 0, k, ix });

/**
 * Layers last until frame 250, well beyond the composition's 50 frames, so none vanishes before
 * the end.
 */
const LAYER = { ddd: 0, sr: 1, ao: 0, ip: 0, op: 250, st: 0, bm: 0 };

/** The Lottie animation of a cable that slides into the device. `toPng` renders its two pictures. */
export const createConnectAnimation = async (model: Model, toPng: (picture: Picture) => Promise<Buffer>) => {
  const { name, position, scale, pictureScale, deviceSize, cableAnchor, slide } = LAYOUTS[model];
  const [width, height] = deviceSize;
  const zoom = model === 1 ? 2.2 : 2.34;
  // The device is raised by its scaled socket distance, so that the socket ends at the picture's
  // lower edge: for model 1 the centre lies at 617 - 139 * 2.2 = 311.2.
  const pictures: Picture[] = [
    { width, height, body: place(width / 2, height - 139 * zoom, zoom, device(model, darkScreen)) },
    // The plug goes in further than its tip is long: the margin above it makes up for that.
    {
      width: cableAnchor[0] * 2,
      height: cableAnchor[1] * 2,
      body: place(cableAnchor[0], (model === 1 ? 56 : 71) - 22 * zoom, zoom, cable(model === 1 ? 128 : 190)),
    },
  ];
  const assets = [];
  for (const [index, picture] of pictures.entries())
    assets.push({
      id: `image_${index}`,
      w: picture.width,
      h: picture.height,
      u: '',
      p: `data:image/png;base64,${(await toPng(picture)).toString('base64')}`,
      e: 1,
    });

  // Layer 1 is the parent, so the images take the numbers from 2 on.
  const imageLayer = (index: number, part: string, anchor: Point, p: object) => ({
    ...LAYER,
    ind: index + 2,
    ty: 2,
    nm: `${name}_${part}.png`,
    cl: 'png',
    parent: 1,
    refId: `image_${index}`,
    ks: {
      o: still(100, 11),
      r: still(0, 10),
      p,
      a: still([...anchor, 0], 1),
      s: still([pictureScale, pictureScale, 100], 6),
    },
  });
  // A sixth of the way, 102 / 6 = 17 for model 1. Both tangents lie on the line between the two
  // positions, one from each end, which keeps the path straight.
  const tangent = +((slide.from - slide.to) / 6).toFixed(3);

  // At 25 frames a second this lasts two seconds; the cable arrives at frame 25 and rests for the
  // second half.
  return {
    v: '5.5.7',
    meta: { g: 'LottieFiles AE 0.1.21', a: '', k: '', d: '', tc: '' },
    fr: 25,
    ip: 0,
    op: 50,
    w: 800,
    h: 800,
    nm: 'Comp 1',
    ddd: 0,
    assets,
    layers: [
      {
        ...LAYER,
        ind: 1,
        ty: 3,
        nm: 'Null 1',
        ks: {
          o: still(0, 11),
          r: still(-45, 10),
          p: still([...position, 0], 2),
          a: still([0, 0, 0], 1),
          s: still([scale, scale, 100], 6),
        },
      },
      imageLayer(0, 'Device', [width / 2, height / 2], still([0, -120, 0], 2)),
      imageLayer(1, 'Cabel', cableAnchor, {
        a: 1,
        k: [
          {
            t: slide.start,
            s: [0, slide.from, 0],
            o: { x: 0.167, y: 0.167 },
            i: { x: 0.667, y: 1 },
            to: [0, -tangent, 0],
            ti: [0, tangent, 0],
          },
          { t: 25, s: [0, slide.to, 0] },
        ],
        ix: 2,
      }),
    ],
    markers: [],
  };
};
