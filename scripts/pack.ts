/*
 * Builds the pages and then the desktop program in a temporary folder, packs the result with tar
 * and writes it behind a launcher as one executable file. The launcher can be rendered only after
 * packing, since it is given the archive's hash and the number of files. The temporary folder is
 * removed even when a step fails.
 */
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ROOT, readBuildSettings } from './building/BuildSettings.ts';
import { buildDesktop } from './building/buildDesktop.ts';
import { buildPages } from './building/buildPages.ts';
import { renderLauncher } from './building/renderLauncher.ts';

/** Makes the real program one executable file, in the folder given. */
const settings = readBuildSettings();
// Takes `1.2.3` and `1.2.3-beta.1`, but neither `v1.2.3` nor `1.2`; the version also becomes part
// of the file's name.
if (!/^\d+\.\d+\.\d+(-[\w.]+)?$/.test(settings.version))
  throw new Error(`"${settings.version}" is no version`);
const [folder = join(ROOT, 'desktop/dist-packed')] = process.argv.slice(2);
const work = mkdtempSync(join(tmpdir(), 'orvel-pack-'));
try {
  const pages = join(work, 'pages');
  const target = join(work, 'program');
  await buildPages({ production: pages }, settings.version);
  await buildDesktop({ target, pages, settings, hasDevProgram: false });
  // The archive arrives through stdout, where Node's default limit of 1 MiB would end tar early;
  // this allows 1 GiB.
  const archive = execFileSync('tar', ['-cz', '--owner=0', '--group=0', '-C', target, '.'], {
    maxBuffer: 2 ** 30,
  });
  const hash = createHash('sha256').update(archive).digest('hex').slice(0, 16);
  const files = readdirSync(target, { recursive: true, withFileTypes: true }).filter((entry) =>
    entry.isFile(),
  );
  const launcher = renderLauncher({ version: settings.version, hash, files: files.length });
  const file = join(folder, `Vexlon-Orvel-${settings.version}.run`);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, Buffer.concat([Buffer.from(launcher), archive]), { mode: 0o755 });
  console.log(`${file} (${(archive.length / 2 ** 20).toFixed(1)} MB)`);
  if (!settings.publicKey) console.log('APP_PUBKEY is not set, so this program will not update itself.');
} finally {
  rmSync(work, { recursive: true, force: true });
}
