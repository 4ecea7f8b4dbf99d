import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';

/** Seconds that a program may take to end by itself once this process is gone. */
const GRACE = 10;
/** A program that has taken this name still has something to finish, and ends by itself. */
const FINISHING = 'finishing';

/** The shell stands in the process's own folder, which stays empty when the number is given to another process. */
const GUARD = `cd "/proc/$0" && {
  read -r _
  sleep ${GRACE}
  read -r name <comm && [ "$name" != ${FINISHING} ] && kill -s KILL -- "-$0"
}`;

const children = new Set<ChildProcess>();

/**
 * Starts a program that ends with this process, in whatever way this one ends: the system then sends it SIGTERM,
 * and a guard, which notices our end by its closed input, kills it if that didn't help.
 */
export const spawnBound = (program: string, args: string[], options: SpawnOptions): ChildProcess => {
  // A process group of its own keeps Ctrl+C in a terminal from ending it behind our back.
  const child = spawn('setpriv', ['--pdeathsig', 'TERM', program, ...args], { ...options, detached: true });
  if (!child.pid) return child;
  children.add(child);
  const guard = spawn('sh', ['-c', GUARD, `${child.pid}`], {
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true,
  });
  guard.on('error', () => {});
  guard.stdin?.on('error', () => {});
  child.on('exit', () => {
    children.delete(child);
    guard.kill('SIGKILL');
  });
  return child;
};

/** Ends a program at once, with what it has started: it may be a script that waits for the real one. */
export const killBound = ({ pid }: ChildProcess): void => {
  try {
    if (pid) process.kill(-pid, 'SIGKILL');
  } catch {
    // The program has just ended.
  }
};

/** Asks every program started here to end and waits until they have, or until the time is up. */
export const endBoundPrograms = async (milliseconds: number): Promise<void> => {
  const ended = [...children].map((child) => new Promise((resolve) => child.once('exit', resolve)));
  for (const child of children) child.kill('SIGTERM');
  let timer: NodeJS.Timeout | undefined;
  await Promise.race([
    Promise.all(ended),
    new Promise((resolve) => {
      timer = setTimeout(resolve, milliseconds);
    }),
  ]);
  clearTimeout(timer);
};
