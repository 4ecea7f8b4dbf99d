import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { spawnBound } from './spawnBound.ts';

/** Every frame on a line of its own, in hexadecimal; Node itself has no socket for them. */
const READ_FRAMES = `$| = 1; socket(S, 17, 3, 0x0300) or die $!; print "ready\\n";
  while (defined recv(S, $frame, 65535, 0)) { print unpack("H*", $frame), "\\n" }`;

const ETHERNET = 14;
const DNS_PORT = 53;

const ROUTE = ['local', 'default', 'dev', 'lo'];

/** The tests' own network has a loopback and nothing else. Only there may they turn routes around. */
export const hasOwnNetwork = (): boolean => {
  const [, , ...devices] = readFileSync('/proc/net/dev', 'utf8').trim().split('\n');
  return process.getuid?.() === 0 && devices.every((line) => line.trim().startsWith('lo:'));
};

/**
 * Has everything that would leave for another computer pass over the loopback, where it is seen and goes no further.
 * Gives those packets as text, and all questions for a name.
 */
export const watchPackets = async () => {
  execFileSync('ip', ['route', 'replace', ...ROUTE]);
  const reader = spawnBound('perl', ['-e', READ_FRAMES], { stdio: ['ignore', 'pipe', 'inherit'] });
  const leaving: string[] = [];
  const lines = createInterface({ input: reader.stdout! });
  await new Promise((resolve) => lines.once('line', resolve));
  lines.on('line', (line) => {
    const packet = Buffer.from(line, 'hex').subarray(ETHERNET);
    const [start = 0] = packet;
    if (start >> 4 !== 4) return;
    const target = packet.subarray(16, 20).join('.');
    const port = packet.readUInt16BE((start & 15) * 4 + 2);
    if (!target.startsWith('127.') || port === DNS_PORT)
      leaving.push(`${target}:${port} ${packet.toString('latin1')}`);
  });
  return {
    leaving,
    stop() {
      reader.kill();
      execFileSync('ip', ['route', 'del', ...ROUTE]);
    },
  };
};
