import { fork } from 'node:child_process';
import { once } from 'node:events';
import { createRequire } from 'node:module';
import type { Socket } from 'node:net';
import { fileURLToPath, pathToFileURL } from 'node:url';

export interface StartedProgram {
  pid: number;
  port: number;
  stop(): Promise<void>;
}

/** Starts one of the project's programs; it is ready once it tells its port, and what else it has to tell. */
export async function startProgram<Told = object>(file: URL, args: string[]): Promise<StartedProgram & Told> {
  const tsx = pathToFileURL(createRequire(import.meta.url).resolve('tsx')).href;
  const child = fork(fileURLToPath(file), args, {
    execArgv: ['--import', tsx],
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
  });
  let complaint = '';
  child.stderr!.setEncoding('utf8').on('data', (text) => {
    complaint += text;
    process.stderr.write(text);
  });
  const told = await new Promise<Told & { port: number }>((resolve, reject) => {
    child.once('message', (message) => resolve(message as Told & { port: number }));
    child.once('exit', () => reject(new Error(complaint || `${file.pathname} didn't start`)));
  });
  // Whoever forgets to stop the program can still end: it ends with them.
  child.unref();
  child.channel?.unref();
  (child.stderr as Socket).unref();
  return {
    ...told,
    pid: child.pid!,
    stop: async () => {
      if (child.exitCode !== null || child.signalCode !== null) return;
      child.ref();
      const exited = once(child, 'exit');
      child.kill('SIGTERM');
      await exited;
    },
  };
}
