/*
 * Checks the registration by really opening a link with xdg-open, and the quoting in the menu
 * entry by its text. Home, data and configuration folders all lie in a temporary folder, so the
 * user's own associations stay as they are.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { registerProtocols, renderDesktopEntry } from './registerProtocols.ts';

// The second name has an apostrophe, a space and a dollar sign, which must all survive the
// quoting.
test.each(['a.js', "Anna's programs/$a.js"])(
  'a payment link opens the program with %s where no desktop environment does that',
  async (file) => {
    const folder = mkdtempSync(join(tmpdir(), 'orvel-links-'));
    onTestFinished(() => {
      vi.unstubAllEnvs();
      rmSync(folder, { recursive: true, force: true });
    });
    const program = join(folder, 'program');
    const opened = join(folder, 'opened');
    writeFileSync(program, `#!/bin/sh\nprintf '%s|' "$@" >'${opened}'\n`, { mode: 0o755 });
    for (const name of ['XDG_CURRENT_DESKTOP', 'DESKTOP_SESSION', 'XDG_DATA_DIRS', 'XDG_CONFIG_DIRS'])
      vi.stubEnv(name, undefined);
    vi.stubEnv('DISPLAY', ':9999');
    vi.stubEnv('HOME', folder);
    vi.stubEnv('XDG_DATA_HOME', join(folder, 'data'));
    vi.stubEnv('XDG_CONFIG_HOME', join(folder, 'config'));
    mkdirSync(join(folder, 'config'));

    registerProtocols([program, '--import', file], join(import.meta.dirname, '../assets/orvel.svg'), [
      'bitcoin',
    ]);
    await expect.poll(() => existsSync(join(folder, 'config/mimeapps.list'))).toBe(true);
    const address = 'bitcoin:mkpZ?amount=0.1&label=a%20b';
    await expect
      .poll(() => {
        spawnSync('xdg-open', [address], { stdio: 'ignore' });
        // While the program hasn't run, this gives false, and the poll calls xdg-open again.
        return existsSync(opened) && readFileSync(opened, 'utf8');
      })
      .toBe(`--import|${file}|${address}|`);
  },
);

test('only words that need it are quoted in the command line of the menu entry', () => {
  const entry = renderDesktopEntry(['/home/josé/node-20/bin/node', '/home/a b/50%/$c.js'], ['bitcoin']);
  // A single percent sign would start a field code such as %u, so it is doubled. The dollar sign
  // gets two backslashes in the file: one quotes it, the other escapes that backslash.
  expect(entry).toContain('Exec=/home/josé/node-20/bin/node "/home/a b/50%%/\\\\$c.js" %u\n');
});
