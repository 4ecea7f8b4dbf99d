import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ROOT, readBuildSettings } from './building/BuildSettings.ts';
import { buildDesktop } from './building/buildDesktop.ts';
import { buildPages } from './building/buildPages.ts';

/** Makes the real program one executable file, in the folder given: these lines, and then an archive. */
const renderLauncher = (version: string, hash: string) => `#!/bin/sh
version=${version}
set -e
command -v node >/dev/null || { echo "Vexlon Orvel needs Node.js 20 or newer, and Chromium." >&2; exit 1; }
cache=\${XDG_CACHE_HOME:-$HOME/.cache}/orvel/programs
mkdir -p "$cache"
cache=$(readlink -f "$cache")
export APPIMAGE="$(readlink -f "$0")" APPDIR="$cache/$version-${hash}"
if [ ! -d "$APPDIR" ]; then
  aside=$(mktemp -d "$cache/.unpacking.XXXXXX")
  LC_ALL=C sed '1,/^exec /d' "$APPIMAGE" | tar -xzo -C "$aside" || { rm -rf "$aside"; exit 1; }
  mv -T "$aside" "$APPDIR" 2>/dev/null || rm -rf "$aside"
fi
for old in "$cache"/*; do
  [ "$old" = "$APPDIR" ] || grep -qsF "$old/" /proc/[0-9]*/cmdline || rm -rf "$old"
done
exec node "$APPDIR/main/orvel.js" "$@"
`;

const settings = readBuildSettings();
if (!/^\d+\.\d+\.\d+(-[\w.]+)?$/.test(settings.version))
  throw new Error(`"${settings.version}" is no version`);
const [folder = join(ROOT, 'desktop/dist-packed')] = process.argv.slice(2);
const work = mkdtempSync(join(tmpdir(), 'orvel-pack-'));
try {
  const pages = join(work, 'pages');
  const target = join(work, 'program');
  await buildPages({ production: pages }, settings.version);
  await buildDesktop({ target, pages, settings, hasDevProgram: false });
  const archive = execFileSync('tar', ['-cz', '--owner=0', '--group=0', '-C', target, '.'], {
    maxBuffer: 2 ** 30,
  });
  const hash = createHash('sha256').update(archive).digest('hex').slice(0, 16);
  const file = join(folder, `Vexlon-Orvel-${settings.version}.run`);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, Buffer.concat([Buffer.from(renderLauncher(settings.version, hash)), archive]), {
    mode: 0o755,
  });
  console.log(`${file} (${(archive.length / 2 ** 20).toFixed(1)} MB)`);
  if (!settings.publicKey) console.log('APP_PUBKEY is not set, so this program will not update itself.');
} finally {
  rmSync(work, { recursive: true, force: true });
}
