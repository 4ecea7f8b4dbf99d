/*
 * Layers SVG strings into round 100 × 100 pictures: a coloured disc, a faint white shade and, when
 * a name is given, a white glyph on top. The table built from them gives the PNG images their
 * drawings.
 */
import type { PNG_IMAGES } from '../../app/tables/IMAGES.ts';
import { disc, glyph, INK, type Picture, shape } from './shapes.ts';

/**
 * The larger densities reuse the base drawing, so `CHECK_2x` needs no entry and a new base name
 * fails to compile without one.
 */
type EmblemName = Exclude<keyof typeof PNG_IMAGES, 'CLOUDY' | `${string}_${2 | 3}x`>;

/** Opaque, as an emblem stands half over the edge of a box. */
export const emblem = (name?: string, colour = INK.blue): Picture => ({
  width: 100,
  height: 100,
  body:
    disc(50, 50, 48, colour) +
    shape('M9 75A48 48 0 0 1 75 9A62 62 0 0 1 9 75z', INK.white, { opacity: 0.1 }) +
    (name ? glyph(name, 'duotone', 50, 50, 52, INK.white) : ''),
});

export const EMBLEMS: Record<EmblemName, Picture> = {
  BACKUP: emblem('note-pencil'),
  CHECK: emblem('seal-check', INK.green),
  CLOCK: emblem('clock'),
  COINS: emblem('coins'),
  ERROR: emblem('warning-octagon', INK.red),
  EXTRA_INFO: emblem('info'),
  FIRMWARE: emblem('cpu'),
  FOLDER: emblem('folder-lock'),
  KEY: emblem('key'),
  NO_TRANSACTION: emblem('tray'),
  PIN: emblem('lock-key'),
  PIN_LOCKED: emblem('lock', INK.amber),
  RECOVERY: emblem('lifebuoy'),
  UNDERSTAND: emblem('lightbulb-filament'),
  WALLET: emblem('wallet'),
};
