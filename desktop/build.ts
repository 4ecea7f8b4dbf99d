import { execFileSync } from 'node:child_process';
import {
  chmodSync,
  cpSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { build } from 'vite';
import { getPlatformInfo } from './processes/getPlatformInfo.ts';

/** Builds the desktop program aside and swaps it in whole: the pages, the daemon and both main programs. */
const root = resolve(import.meta.dirname, '..');
const target = join(import.meta.dirname, 'dist');
const aside = `${target}-${process.pid}`;
const assets = join(import.meta.dirname, 'assets');
const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));

const readCommit = () => {
  try {
    return execFileSync('git', ['rev-parse', 'HEAD'], {
      cwd: root,
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
    }).trim();
  } catch {
    return 'unknown';
  }
};

interface Program {
  entry: string;
  folder: string;
  file: string;
  format: 'es' | 'cjs';
  define?: Record<string, string>;
}

/** A Node program as one file, with every package in it. */
const buildProgram = ({ entry, folder, file, format, define }: Program) =>
  build({
    root: dirname(entry),
    configFile: false,
    logLevel: 'warn',
    define,
    ssr: { noExternal: true },
    build: {
      ssr: entry,
      outDir: join(aside, folder),
      emptyOutDir: false,
      target: 'node20',
      rolldownOptions: { output: { format, entryFileNames: file, codeSplitting: false } },
    },
  });

const buildMain = (file: string, isDev: boolean) =>
  buildProgram({
    entry: join(import.meta.dirname, 'index.ts'),
    folder: 'main',
    file,
    format: 'es',
    define: {
      __VERSION__: JSON.stringify(version),
      __COMMIT__: JSON.stringify(readCommit()),
      __DEV__: `${isDev}`,
    },
  });

/** The daemon with the native part of its USB package beside it. */
const buildDaemon = async (folder: string) => {
  cpSync(join(assets, 'bridge'), join(aside, folder), { recursive: true });
  await buildProgram({
    entry: join(root, 'daemon/index.ts'),
    folder,
    file: 'brenikd.cjs',
    format: 'cjs',
  });
  const prebuilds = join('prebuilds', `${process.platform}-${process.arch}`);
  cpSync(join(root, 'node_modules/usb', prebuilds), join(aside, folder, prebuilds), { recursive: true });
};

try {
  if (!existsSync(join(root, 'build/index.html'))) throw new Error('Build the pages first: npm run build');
  cpSync(join(root, 'build'), join(aside, 'build'), { recursive: true });
  const resources = join('build', 'static');
  const programs = join(resources, 'bin');
  mkdirSync(join(aside, 'main'), { recursive: true });
  // Node reads it to know what kind of script the main programs are, wherever the folder lies.
  writeFileSync(join(aside, 'package.json'), '{ "type": "module" }\n');
  cpSync(join(assets, 'orvel.svg'), join(aside, resources, 'orvel.svg'));
  cpSync(join(assets, 'udev'), join(aside, programs, 'udev'), { recursive: true });
  cpSync(join(assets, 'tor'), join(aside, programs, 'tor'), { recursive: true });
  await Promise.all([
    buildMain('orvel.js', false),
    buildMain('orvel-dev.js', true),
    buildDaemon(join(programs, 'bridge')),
  ]);
  // The development program looks one folder deeper, where programs for other systems can lie beside.
  const { system } = getPlatformInfo(process.platform, process.arch);
  for (const name of ['bridge', 'tor']) {
    const folder = join(aside, programs, name);
    cpSync(folder, `${aside}-copy`, { recursive: true });
    renameSync(`${aside}-copy`, join(folder, system));
  }
  for (const file of ['orvel.js', 'orvel-dev.js']) chmodSync(join(aside, 'main', file), 0o755);
  rmSync(target, { recursive: true, force: true });
  renameSync(aside, target);
} finally {
  rmSync(aside, { recursive: true, force: true });
}
