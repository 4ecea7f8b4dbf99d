import { spawn } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { writeWhole } from '../writeWhole.ts';

const ENTRY = 'orvel.desktop';

const needsQuotes = (text: string) => /^$|[\s"'\\<>~|&;$*?#()`]/.test(text);

/** An argument as a desktop entry's command line has it. */
const quote = (text: string) => {
  const escaped = text
    .replace(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%');
  return needsQuotes(text) ? `"${escaped}"` : escaped;
};

export const renderDesktopEntry = (command: readonly string[], schemes: readonly string[]): string =>
  `[Desktop Entry]
Type=Application
Name=Vexlon Orvel
Comment=Manage your hardware wallet
Exec=${command.map(quote).join(' ')} %u
Icon=orvel
Terminal=false
Categories=Office;Finance;
StartupWMClass=orvel
MimeType=${schemes.map((scheme) => `x-scheme-handler/${scheme};`).join('')}
`;

const writeChanged = (file: string, content: string) => {
  if (!existsSync(file) || readFileSync(file, 'utf8') !== content) writeWhole(file, content);
};

/**
 * Under plain window managers `xdg-open` reads the command line, and takes quotation marks for a part of a name. A script
 * stands for a command that can't do without.
 */
const avoidQuotes = (command: readonly string[], data: string): readonly string[] => {
  if (!command.some(needsQuotes)) return command;
  const script = join(data, 'orvel/start.sh');
  const words = command.map((word) => `'${word.replaceAll("'", "'\\''")}'`);
  writeChanged(script, `exec ${words.join(' ')} "$@"\n`);
  return ['sh', script];
};

/** Puts the program into the system's menu and makes it the handler of the schemes. */
export const registerProtocols = (
  command: readonly string[],
  icon: string,
  schemes: readonly string[],
): void => {
  const data = process.env.XDG_DATA_HOME || join(homedir(), '.local/share');
  writeChanged(join(data, 'icons/hicolor/scalable/apps/orvel.svg'), readFileSync(icon, 'utf8'));
  writeChanged(join(data, 'applications', ENTRY), renderDesktopEntry(avoidQuotes(command, data), schemes));
  const types = schemes.map((scheme) => `x-scheme-handler/${scheme}`);
  const child = spawn('xdg-mime', ['default', ENTRY, ...types], { stdio: 'ignore' });
  // Without it the entry in the menu still works.
  child.on('error', () => {});
};
