import { execFileSync } from 'node:child_process';
import { once } from 'node:events';
import type { Readable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { spawnBound } from './spawnBound.ts';

export interface Display {
  name: string;
  /** Runs xdotool and gives what it prints. */
  xdotool(...args: string[]): string;
  /** Titles of the windows that show. */
  titles(): string[];
  /** True once the window with these words in its title is active and drawn; until then, the browser drops keys. */
  takesKeys(title: string): boolean;
  screenshot(file: string): void;
  stop(): void;
}

/** A virtual screen with a window manager. */
export const startDisplay = async (size = '1280x900'): Promise<Display> => {
  const server = spawnBound('Xvfb', ['-displayfd', '3', '-screen', '0', `${size}x24`, '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  });
  const [number] = await once(server.stdio[3] as Readable, 'data');
  const name = `:${String(number).trim()}`;
  const env = { ...process.env, DISPLAY: name };
  const manager = spawnBound('openbox', [], { env, stdio: 'ignore' });
  await wait(200);
  const run = (program: string, ...args: string[]) => {
    try {
      return execFileSync(program, args, { env, encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] });
    } catch (error) {
      // xdotool's way of saying that it found nothing.
      return String((error as { stdout?: string }).stdout ?? '');
    }
  };
  return {
    name,
    xdotool: (...args) => run('xdotool', ...args),
    titles: () =>
      run('xdotool', 'search', '--onlyvisible', '--name', '.', 'getwindowname', '%@')
        .split('\n')
        .filter((title) => title && title !== 'Openbox'),
    takesKeys: (title) => {
      const id = run('xdotool', 'getactivewindow').trim();
      if (!run('xdotool', 'getwindowname', id).includes(title)) return false;
      const middle = ['-gravity', 'center', '-crop', '60%x60%+0+0', '+repage'];
      return Number(run('convert', `x:${id}`, ...middle, '-format', '%k', 'info:')) > 1;
    },
    screenshot: (file) => {
      run('import', '-window', 'root', file);
    },
    stop: () => {
      manager.kill();
      server.kill();
    },
  };
};
