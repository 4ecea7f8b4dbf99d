import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, openSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { RECEIVERS, SCENE_SEED, type StartedWorld, startWorld } from '@orvel/simulator';
import { PORTS } from './demo/DEMO.ts';
import { startBrowser } from './demo/startBrowser.ts';

/** Starts the demo with all that it needs on one machine: chains, services, a device, and somebody who pays. */
const PIN = '1234';
const LOG = 'test-results/run.log';
const DATA_FOLDER = join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), 'orvel-demo');
/** Sent payments stay pending for long enough to bump their fee. */
const SECONDS_TO_BLOCK = { received: 10, sent: 60 };
/** The wallet waits for a ledger before it calls XRP sent. */
const SECONDS_TO_LEDGER = 4;
const SECONDS_PER_TRADE_STEP = 60;
const STEP = 500;
/** By which the wallet asks for its next start. */
const RESTART_CODE = 75;

/** The coins that live, by the title under which the device shows their addresses. */
const COINS = new Map([
  ['Bitcoin address', 'btc'],
  ['Regtest address', 'regtest'],
  ['Ethereum address', 'eth'],
  ['XRP address', 'xrp'],
] as const) as Map<string, Parameters<StartedWorld['pay']>[0]>;

const flag = { type: 'boolean', default: false } as const;
const {
  values: { auto, large, dev, new: isNew },
  positionals: [newModel = 'ilvar'],
} = parseArgs({ options: { auto: flag, large: flag, dev: flag, new: flag }, allowPositionals: true });
/** The scenes hold XRP, which only a Sorn knows. */
const model = isNew ? newModel : 'sorn';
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

let world: StartedWorld | undefined;
const programs: ChildProcess[] = [];
let isEnding = false;

const hasEnded = ({ exitCode, signalCode }: ChildProcess) => exitCode !== null || signalCode !== null;

/** Why the wallet has failed: without a window nobody would look into its log. An entry may have several lines. */
const findLastError = () =>
  readFileSync(LOG, 'utf8')
    .trimEnd()
    .split(/\n(?=.{0,5}\d{4}-\d\d-\d\dT)/)
    .findLast((entry) => entry.includes('ERROR'));

/** Ends everything that was started here, and this program last. */
const end = async (code: number, reason?: string) => {
  if (isEnding) return;
  isEnding = true;
  const running = programs.filter((program) => !hasEnded(program));
  for (const program of running) program.kill('SIGTERM');
  await Promise.all([world?.stop(), ...running.map((program) => once(program, 'exit'))]);
  // A device that was killed leaves the terminal as it had it.
  if (hasScreen) spawnSync('stty', ['sane'], { stdio: 'inherit' });
  if (reason) console.error(reason);
  process.exit(code);
};

const start = (
  program: string,
  args: string[],
  stdio: Parameters<typeof spawn>[2]['stdio'],
  env = process.env,
) => {
  const child = spawn(program, args, { stdio, env });
  programs.push(child);
  child.on('error', (error) => {
    console.error(error.message);
    void end(1);
  });
  // Closing the window or the device means that the person has finished. So does Ctrl-C, which may reach them first.
  child.on('exit', (code, signal) => {
    if (code === RESTART_CODE && !isEnding) start(program, args, stdio, env);
    else void end(code ?? (signal === 'SIGINT' ? 0 : 1), code ? findLastError() : undefined);
  });
  return child;
};

const openWorld = async () => {
  world = await startWorld({ scene: large ? 'large' : 'usual' });
};

const askDevice = async <Answer = { screen: string[]; waits: string | null }>(path = '', method = 'GET') => {
  const response = await fetch(`http://127.0.0.1:${PORTS.device}/${path}`, { method });
  return (await response.json()) as Answer;
};

/** Whether the wallet has just made such a request of the trade partner, and since then only watched. */
const hasJustAsked = async (pattern: RegExp) => {
  const last = (await world!.services.requests('/api/')).findLast(({ path }) => !path.includes('/watch/'));
  return !!last && pattern.test(last.path) && Date.now() - last.time < SECONDS_PER_TRADE_STEP * 1000;
};
/** An address that is confirmed now is a trade's, and the provider will pay it. */
const isTakingOffer = () => hasJustAsked(/(buy|exchange)\/quotes$/);
/** A trade's payments aren't kept waiting for a fee bump. */
const isTrading = () => hasJustAsked(/(trade|confirm)$/);

/** The world around the wallet: blocks are found, and whoever is given an address pays to it. */
const live = async () => {
  let shown: string[] = [];
  let lastScreen = '';
  const nextBlock = new Map<string, number>();
  const after = (seconds: number) => Date.now() + seconds * 1000;
  while (!isEnding) {
    await wait(STEP);
    try {
      const { screen, waits } = await askDevice();
      const [title = '', address = ''] = shown;
      const coin = COINS.get(title);
      shown = screen;
      if (coin && screen[1] !== address && (await askDevice<boolean>('agreed')) && !(await isTakingOffer())) {
        await world!.pay(coin, address);
        nextBlock.set(coin, after(SECONDS_TO_BLOCK.received));
      }
      // Each screen stays for a moment, so that it can be read.
      if (pressesItself && waits === 'press' && screen.join() === lastScreen)
        await askDevice('press', 'POST');
      lastScreen = screen.join();

      for (const coin of COINS.values()) {
        const { pending } = await world!.chain.state(coin);
        if (pending.length === 0 || !nextBlock.has(coin))
          nextBlock.set(coin, after(coin === 'xrp' ? SECONDS_TO_LEDGER : SECONDS_TO_BLOCK.sent));
        else if (Date.now() >= nextBlock.get(coin)!) await world!.mine(coin);
        else if (await isTrading())
          nextBlock.set(coin, Math.min(nextBlock.get(coin)!, after(SECONDS_TO_BLOCK.received)));
      }
    } catch {
      // Either program may have crashed. The chains alone can come back.
      if (!isEnding && (await isFree(PORTS.chain))) await openWorld();
    }
  }
};

for (const port of Object.values(PORTS))
  if (!(await isFree(port))) fail(`Port ${port} is in use. Does the wallet run already? Then end it first.`);

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void end(0));

const deviceNote = !hasScreen
  ? 'Its device has no PIN and presses its own buttons: no terminal shows it.'
  : `Below is the screen of its device.${isNew || auto ? '' : ` Type its PIN here when it asks: ${PIN}.`}`;
// No line is longer than an ordinary terminal is wide.
console.log(`
The demo opens in its own window, with pretend coins of chains on this machine.
${deviceNote}
An address that you confirm on it gets paid (a trade's by its provider), and a
block follows in ${SECONDS_TO_BLOCK.received} s. What you send stays pending for up to ${SECONDS_TO_BLOCK.sent} s, time to bump
its fee. To try it, send to
  BTC  ${RECEIVERS.btc}
  ETH  ${RECEIVERS.eth}
  XRP  ${RECEIVERS.xrp}
Ctrl-C ends everything. Log: ${LOG}
`);

const wallet = [
  '--seed',
  SCENE_SEED,
  '--label',
  'My first wallet',
  ...(pressesItself ? [] : ['--pin', PIN, '--passphrase']),
];
mkdirSync('test-results', { recursive: true });
const log = openSync(LOG, 'w');
try {
  rmSync(DATA_FOLDER, { recursive: true, force: true });
  await Promise.all([openWorld(), dev && import('./demo/servePage.ts').then(({ servePage }) => servePage())]);
  // Before the device draws its screen, which it keeps at the terminal's end.
  if (large) console.log(`The large scene was ready in ${world!.milliseconds} ms.`);
  if (!isEnding)
    start(
      process.execPath,
      [
        ...['--import', 'tsx', 'simulator/device/index.ts', '--port', `${PORTS.device}`, '--model', model],
        ...(isNew ? ['--firmware', 'none'] : wallet),
      ],
      ['inherit', 'inherit', 'inherit', 'ipc'],
    );
  const browser = startBrowser(join(DATA_FOLDER, 'browser'), () => world!.partner.browserArguments());
  // The system ends it should this program be killed.
  if (!isEnding)
    start(
      'setpriv',
      [
        ...['--pdeathsig', 'TERM', process.execPath, `desktop/dist-demo/main/orvel${dev ? '-dev' : ''}.js`],
        ...['--log-level=info', ...(isNew ? ['--first-run'] : [])],
      ],
      ['ignore', log, log],
      {
        ...process.env,
        PATH: `${browser.bin}:${process.env.PATH}`,
        ORVEL_RESTART_CODE: `${RESTART_CODE}`,
      },
    );
  await live();
} catch (error) {
  // Ctrl-C may have ended the starting chain a moment before it arrives here.
  await wait(STEP);
  if (!isEnding) console.error(`The demo can't start: ${(error as Error).message}`);
  await end(1);
}
