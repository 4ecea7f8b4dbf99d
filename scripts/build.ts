/*
 * Works in two stages, because each desktop build copies a finished folder of pages into its
 * program. The two desktop builds can then run at once, as each writes to its own target.
 */
import { join } from 'node:path';
import { ROOT, readBuildSettings } from './building/BuildSettings.ts';
import { buildDesktop } from './building/buildDesktop.ts';
import { buildPages } from './building/buildPages.ts';

/** Builds the pages, and from them the real program and the demo. */
const settings = readBuildSettings();
const pages = { production: join(ROOT, 'build'), demo: join(ROOT, 'build-demo') };

await buildPages(pages, settings.version);
await Promise.all([
  buildDesktop({ target: join(ROOT, 'desktop/dist'), pages: pages.production, settings }),
  buildDesktop({ target: join(ROOT, 'desktop/dist-demo'), pages: pages.demo, settings, isDemo: true }),
]);
