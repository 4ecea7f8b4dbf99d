import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, openSync } from 'node:fs';
import { createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { type StartedChain, startChain } from '@orvel/simulator';

/** Starts the wallet with all that it needs on one machine: a chain, a device, and somebody who pays. */
const PORTS = { device: 21324, daemon: 21325, chain: 19121 };
const SEED = 'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';
const PIN = '1234';
const LOG = 'test-results/run.log';

/** What the standard wallet of that seed has received before: its first addresses, with smallest units. */
const EARLIER = [
  { address: 'bcrt1q6rz28mcfaxtmd6v789l9rrlrusdprr9pz3cppk', amount: '150000000' },
  { address: 'bcrt1qd7spv5q28348xl4myc8zmh983w5jx32cs707jh', amount: '4200000' },
  { address: 'bcrt1p8wpt9v4frpf3tkn0srd97pksgsxc5hs52lafxwru9kgeephvs7rqjeprhg', amount: '50000000' },
];
const GIFT = '25000000';
/** An address of nobody here, to try a payment with. */
const RECEIVER = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';
const SECONDS_TO_BLOCK = 10;
const STEP = 500;

const { auto } = parseArgs({ options: { auto: { type: 'boolean', default: false } } }).values;
/** Without a terminal nobody sees the device's screen, so it has to manage alone. */
const hasScreen = Boolean(process.stdin.isTTY && process.stdout.isTTY);
const pressesItself = auto || !hasScreen;

const fail = (text: string): never => {
  console.error(text);
  process.exit(1);
};

const isFree = async (port: number) => {
  const server = createServer();
  try {
    await once(server.listen(port, '127.0.0.1'), 'listening');
    return true;
  } catch {
    return false;
  } finally {
    server.close();
  }
};

let chain: StartedChain | undefined;
const programs: ChildProcess[] = [];
let isEnding = false;

const hasEnded = ({ exitCode, signalCode }: ChildProcess) => exitCode !== null || signalCode !== null;

/** Ends everything that was started here, and this program last. */
const end = async (code: number) => {
  if (isEnding) return;
  isEnding = true;
  const running = programs.filter((program) => !hasEnded(program));
  for (const program of running) program.kill('SIGTERM');
  await Promise.all([chain?.stop(), ...running.map((program) => once(program, 'exit'))]);
  // A device that was killed leaves the terminal as it had it.
  if (hasScreen) spawnSync('stty', ['sane'], { stdio: 'inherit' });
  process.exit(code);
};

const start = (program: string, args: string[], stdio: Parameters<typeof spawn>[2]['stdio']) => {
  const child = spawn(program, args, { stdio });
  programs.push(child);
  child.on('error', (error) => {
    console.error(error.message);
    void end(1);
  });
  // Closing the window or the device means that the person has finished. So does Ctrl-C, which may reach them first.
  child.on('exit', (code, signal) => void end(code ?? (signal === 'SIGINT' ? 0 : 1)));
  return child;
};

const openChain = async () => {
  chain = await startChain({ port: PORTS.chain });
  for (const payment of EARLIER) {
    await chain.control('regtest', 'pay', payment);
    await chain.control('regtest', 'mine', 1);
  }
};

const askDevice = async <Answer = { screen: string[]; waits: string | null }>(path = '', method = 'GET') => {
  const response = await fetch(`http://127.0.0.1:${PORTS.device}/${path}`, { method });
  return (await response.json()) as Answer;
};

/** The world around the wallet: blocks are found, and whoever is given an address pays to it. */
const live = async () => {
  let shown: string | undefined;
  let lastScreen = '';
  let waited = 0;
  while (!isEnding) {
    await wait(STEP);
    try {
      const { screen, waits } = await askDevice();
      const address = screen[0] === 'Regtest address' ? screen[1] : undefined;
      if (shown && address !== shown && (await askDevice<boolean>('agreed')))
        await chain!.control('regtest', 'pay', { address: shown, amount: GIFT });
      shown = address;
      // Each screen stays for a moment, so that it can be read.
      if (pressesItself && waits === 'press' && screen.join() === lastScreen)
        await askDevice('press', 'POST');
      lastScreen = screen.join();

      const { pending } = await chain!.state('regtest');
      waited = pending.length > 0 ? waited + STEP : 0;
      if (waited >= SECONDS_TO_BLOCK * 1000) await chain!.control('regtest', 'mine', 1);
    } catch {
      // Either program may have crashed. The chain alone can come back.
      if (!isEnding && (await isFree(PORTS.chain))) await openChain();
    }
  }
};

if (!process.env.DISPLAY && !process.env.WAYLAND_DISPLAY)
  fail('The wallet needs a desktop to open its window on; neither DISPLAY nor WAYLAND_DISPLAY is set.');
for (const port of Object.values(PORTS))
  if (!(await isFree(port))) fail(`Port ${port} is in use. Does the wallet run already? Then end it first.`);

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void end(0));

const opening = openChain();
console.log(`
The wallet opens in its own window, with coins of a chain on this machine.
${
  hasScreen
    ? `Below is the screen of its device. PIN: ${PIN}. Passphrase: any, or none.`
    : 'Its device has no PIN and presses its own buttons: there is no terminal to show it.'
}
An address that you confirm on it gets paid, and a block follows in ${SECONDS_TO_BLOCK} s.
To try a payment, send to ${RECEIVER}.
Ctrl-C ends everything. Log: ${LOG}
`);

const options = { port: PORTS.device, model: 'ilvar', seed: SEED, label: 'My first wallet' };
start(
  process.execPath,
  [
    ...['--import', 'tsx', 'simulator/device/index.ts', '--passphrase'],
    ...Object.entries(options).flatMap(([name, value]) => [`--${name}`, `${value}`]),
    ...(hasScreen ? ['--pin', PIN] : []),
  ],
  ['inherit', 'inherit', 'inherit', 'ipc'],
);
mkdirSync('test-results', { recursive: true });
const log = openSync(LOG, 'w');
// The system ends it should this program be killed.
start(
  'setpriv',
  ['--pdeathsig', 'TERM', process.execPath, 'desktop/dist/main/orvel.js', '--bridge-dev', '--log-level=info'],
  ['ignore', log, log],
);
try {
  await opening;
  await live();
} catch (error) {
  // Ctrl-C may have ended the starting chain a moment before it arrives here.
  await wait(STEP);
  if (!isEnding) console.error(`The chain can't start: ${(error as Error).message}`);
  await end(1);
}
