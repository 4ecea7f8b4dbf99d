import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** With what they depend on, these are all that is shipped. */
const SHIPPED = ['app', 'desktop', 'daemon'];

/** The licence notices of every package that the programs carry: libraries, typefaces, icons and flags. */
export const collectLicenses = (root: string): string => {
  const args = ['ls', '--omit=dev', '--all', '--parseable', ...SHIPPED.map((name) => `--workspace=${name}`)];
  const folders = execFileSync('npm', args, { cwd: root, encoding: 'utf8' })
    .split('\n')
    .filter((folder) => folder.includes('node_modules') && !/@(orvel|types)\/[^/]+$/.test(folder));
  const notices = folders.map((folder) => {
    const { name, version, license } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    const texts = readdirSync(folder, { withFileTypes: true })
      .filter((file) => file.isFile() && /^(licen[cs]e|copying|notice)/i.test(file.name))
      .map((file) => readFileSync(join(folder, file.name), 'utf8').trim());
    return [`===== ${name} ${version}${license ? ` (${license})` : ''}`, ...texts].join('\n\n');
  });
  return `Vexlon Orvel carries these packages.\n\n${[...new Set(notices)].sort().join('\n\n')}\n`;
};
