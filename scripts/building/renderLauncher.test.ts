/*
 * Runs the rendered launcher as a real shell script with a small archive behind it, and checks
 * what it prints and leaves in the cache. Each test packs a program in its own temporary folder,
 * which also serves as HOME, so the user's cache stays untouched. That folder's bin comes first in
 * the PATH, where a test can put its own node and notify-send.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { renderLauncher } from './renderLauncher.ts';

/** A packed program of two files, the first of which prints what the second holds. */
const packProgram = () => {
  const folder = mkdtempSync(join(tmpdir(), 'orvel-launcher-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const write = (name: string, content: string | Buffer) =>
    writeFileSync(join(folder, name), content, { mode: 0o755 });
  for (const name of ['source/main', 'bin']) mkdirSync(join(folder, name), { recursive: true });
  write('source/main/orvel.js', 'console.log(require("./text.json"), ...process.argv.slice(2))');
  write('source/main/text.json', '"started"');
  const archive = execFileSync('tar', ['-cz', '-C', join(folder, 'source'), '.']);
  // The count must match the two files written above, or the launcher would unpack again at every
  // start.
  write(
    'program',
    Buffer.concat([Buffer.from(renderLauncher({ version: '1.2.3', hash: 'a1', files: 2 })), archive]),
  );
  const start = () => {
    const env = { PATH: `${join(folder, 'bin')}:${process.env.PATH}`, HOME: folder };
    const { stdout, stderr, status } = spawnSync(join(folder, 'program'), ['--switch'], {
      env,
      encoding: 'utf8',
    });
    return { stdout, stderr, status };
  };
  return { start, write, cache: join(folder, '.cache/orvel/programs') };
};

test('starts from its cache, also after a part of that was removed', () => {
  const { start, cache } = packProgram();
  const good = { stdout: 'started --switch\n', stderr: '', status: 0 };
  expect(start()).toEqual(good);
  rmSync(join(cache, '1.2.3-a1/main/text.json'));
  expect(start()).toEqual(good);
  // Names with a leading dot are listed too, so a leftover .unpacking folder would fail this.
  expect(readdirSync(cache)).toEqual(['1.2.3-a1']);
});

// By version v20.9.0 is older than v20.11, though as text it would sort after it. A node that
// fails makes the launcher say "none".
test.each([
  ['v18.19.1', 'echo v18.19.1'],
  ['v20.9.0', 'echo v20.9.0'],
  ['none', 'exit 127'],
])('with Node.js %s it says what to install, also to a person without a terminal', (version, script) => {
  const { start, write } = packProgram();
  write('bin/node', `#!/bin/sh\n${script}\n`);
  // Under spawnSync stderr is a pipe and no terminal, so the launcher calls this as well; the
  // second argument is the message, which thus reaches stdout.
  write('bin/notify-send', '#!/bin/sh\necho "$2"\n');
  const text = `Vexlon Orvel needs the package nodejs, version 20.11 or newer. Installed: ${version}.\n`;
  expect(start()).toEqual({ stdout: text, stderr: text, status: 1 });
});
