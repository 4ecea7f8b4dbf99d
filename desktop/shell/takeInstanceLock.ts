import { openSync, rmSync, statSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';

const RETRY = 100;

const listen = (path: string, onConnection?: Parameters<typeof createServer>[1]) =>
  new Promise<Server | undefined>((resolve, reject) => {
    const server = createServer(onConnection ?? ((socket) => socket.destroy()));
    server.on('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(undefined) : reject(error),
    );
    server.listen(path, () => resolve(server));
  });

/** Hands the arguments to the running instance; false when nobody took them. */
const handOver = (path: string, args: string[]) =>
  new Promise<boolean>((resolve) => {
    const socket = connect(path, () => socket.write(`${JSON.stringify(args)}\n`));
    socket.setTimeout(2000, () => socket.destroy());
    socket.on('data', () => {
      resolve(true);
      socket.destroy();
    });
    socket.on('error', () => resolve(false));
    socket.on('close', () => resolve(false));
  });

export interface InstanceLock {
  /** Lets later starts wait for the end of this instance instead of handing over to it. */
  stopReceiving(): void;
  release(): void;
}

/**
 * Makes this process the folder's one instance, or hands its arguments to the one that is running.
 *
 * The lock is a socket name outside the file system, which the system frees with its process, so a crash leaves
 * nothing behind. The arguments go through a socket in the folder, which only its owner can reach. An instance
 * that is starting or quitting takes no arguments: then we try again, and may become the instance ourselves.
 * The call fails when the lock stays with somebody who takes none, such as another user.
 */
export const takeInstanceLock = async (
  folder: string,
  args: string[],
  onSecondInstance: (args: string[]) => void,
  timeout = 15_000,
): Promise<InstanceLock | undefined> => {
  const { dev, ino } = statSync(folder);
  // Reached through the open folder, the socket's path is short however long the folder's own is.
  const path = `/proc/self/fd/${openSync(folder, 'r')}/instance`;
  for (const end = Date.now() + timeout; Date.now() < end; ) {
    const lock = await listen(`\0orvel-${dev}-${ino}`);
    if (lock) {
      rmSync(path, { force: true });
      const receiver = await listen(path, (socket) => {
        let text = '';
        socket.setEncoding('utf8');
        socket.on('error', () => {});
        socket.on('data', (part) => {
          text += part;
          if (!text.endsWith('\n')) return;
          socket.end('taken');
          onSecondInstance(JSON.parse(text));
        });
      });
      const stopReceiving = () => void receiver?.close();
      return {
        stopReceiving,
        release() {
          stopReceiving();
          lock.close();
        },
      };
    }
    if (await handOver(path, args)) return undefined;
    await new Promise((resolve) => setTimeout(resolve, RETRY));
  }
  throw new Error(`Another process holds the lock of ${folder} and doesn't answer. End it and start again.`);
};
