import { execFileSync } from 'node:child_process';
import { chmodSync, cpSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { build } from 'vite';
import { getPlatformInfo } from '../../desktop/processes/getPlatformInfo.ts';
import { DEMO, DEMO_DAEMON_ARGS, keepTorHere, nameLocalChains } from '../demo/DEMO.ts';
import { type BuildSettings, ROOT } from './BuildSettings.ts';
import { collectLicenses } from './collectLicenses.ts';
import { findPageHosts } from './findPageHosts.ts';

interface DesktopBuild {
  target: string;
  /** The folder of the built pages. */
  pages: string;
  settings: BuildSettings;
  isDemo?: boolean;
  hasDevProgram?: boolean;
}

const assets = join(ROOT, 'desktop/assets');

const readCommit = () => {
  try {
    return execFileSync('git', ['rev-parse', 'HEAD'], {
      cwd: ROOT,
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
    }).trim();
  } catch {
    return 'unknown';
  }
};

interface Program {
  entry: string;
  output: string;
  format: 'es' | 'cjs';
  define?: Record<string, string>;
}

/**
 * A Node program with every package in it. What the main program loads later gets files of its own, so that it isn't
 * read before the browser is started. They lie beside it, because they find the pages from their own folder.
 */
const buildProgram = ({ entry, output, format, define }: Program) =>
  build({
    root: dirname(entry),
    configFile: false,
    logLevel: 'warn',
    define,
    ssr: { noExternal: true },
    build: {
      ssr: entry,
      outDir: dirname(output),
      emptyOutDir: false,
      target: 'node20',
      rolldownOptions: {
        output: {
          format,
          entryFileNames: basename(output),
          chunkFileNames: '[name]-[hash].js',
          codeSplitting: format === 'es',
        },
      },
    },
  });

const buildMain = async (output: string, isDev: boolean, { pages, settings, isDemo }: DesktopBuild) => {
  const config = readFileSync(join(pages, 'static/connect/data/config.json'), 'utf8');
  await buildProgram({
    entry: join(ROOT, 'desktop/index.ts'),
    output,
    format: 'es',
    define: {
      __VERSION__: JSON.stringify(settings.version),
      __UPDATES__: JSON.stringify({ feed: settings.feed, publicKey: settings.publicKey }),
      __PAGE_HOSTS__: JSON.stringify(findPageHosts(config, settings.crashReportDsn)),
      __COMMIT__: JSON.stringify(readCommit()),
      __DEV__: `${isDev}`,
      __DEMO__: isDemo ? JSON.stringify(DEMO) : 'undefined',
    },
  });
  chmodSync(output, 0o755);
};

const rewrite = (file: string, change: (text: string) => string) =>
  writeFileSync(file, change(readFileSync(file, 'utf8')));

/** The daemon with the native part of its USB package beside it; the demo's has none. */
const buildDaemon = async (folder: string, isDemo: boolean) => {
  cpSync(join(assets, 'bridge'), folder, { recursive: true });
  await buildProgram({
    entry: join(ROOT, 'daemon/index.ts'),
    output: join(folder, 'brenikd.cjs'),
    format: 'cjs',
  });
  const prebuilds = join('prebuilds', `${process.platform}-${process.arch}`);
  if (isDemo)
    rewrite(join(folder, 'brenikd'), (text) => text.replace('"$@"', `${DEMO_DAEMON_ARGS.join(' ')} "$@"`));
  else cpSync(join(ROOT, 'node_modules/usb', prebuilds), join(folder, prebuilds), { recursive: true });
};

/** The pages, the daemon and the main programs: built aside, and swapped in whole. */
export const buildDesktop = async (options: DesktopBuild) => {
  const { target, pages, isDemo = false, hasDevProgram = true } = options;
  const aside = `${target}-${process.pid}`;
  const resources = join(aside, 'build/static');
  const programs = join(resources, 'bin');
  try {
    cpSync(pages, join(aside, 'build'), { recursive: true });
    // Node reads it to know what kind of script the main programs are, wherever the folder lies.
    writeFileSync(join(aside, 'package.json'), '{ "type": "module" }\n');
    writeFileSync(join(aside, 'LICENSES.txt'), collectLicenses(ROOT));
    cpSync(join(ROOT, 'node_modules/openpgp/dist/node/openpgp.min.mjs'), join(aside, 'main/openpgp.mjs'));
    cpSync(join(assets, 'orvel.svg'), join(resources, 'orvel.svg'));
    for (const name of ['udev', 'tor']) cpSync(join(assets, name), join(programs, name), { recursive: true });
    if (isDemo) {
      rewrite(join(resources, 'connect/data/coins.json'), nameLocalChains);
      rewrite(join(programs, 'tor/tor'), keepTorHere);
    }
    await Promise.all([
      buildMain(join(aside, 'main/orvel.js'), false, options),
      hasDevProgram && buildMain(join(aside, 'main/orvel-dev.js'), true, options),
      buildDaemon(join(programs, 'bridge'), isDemo),
    ]);
    // The development program looks one folder deeper, where programs for other systems can lie beside.
    const { system } = getPlatformInfo(process.platform, process.arch);
    for (const name of hasDevProgram ? ['bridge', 'tor'] : []) {
      cpSync(join(programs, name), `${aside}-copy`, { recursive: true });
      renameSync(`${aside}-copy`, join(programs, name, system));
    }
    rmSync(target, { recursive: true, force: true });
    renameSync(aside, target);
  } finally {
    rmSync(aside, { recursive: true, force: true });
  }
};
