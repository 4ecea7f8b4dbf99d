/*
 * Tests the updater against real packed programs and a local HTTP server that plays the release
 * feed. Before the tests, a throwaway key is made and two versions are packed with its public half
 * and the feed's address. Each test then copies the old version to the installed place, starts it
 * and decides through the shared release variable what the server offers. The counters of requests
 * and broken connections show what the app did on the network. The tests change files, folder
 * modes and that shared state, so they can't run side by side.
 */
import { execFile, execFileSync } from 'node:child_process';
import { once } from 'node:events';
import {
  chmodSync,
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { createMessage, generateKey, type PrivateKey, sign } from 'openpgp';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

const [OLD, NEW] = ['22.1.0', '22.2.0'];

interface Release {
  version: string;
  content: Buffer;
  signature?: string;
  /** What happens after half of the file. */
  fault?: 'cut' | 'stall';
}

const folder = mkdtempSync(join(tmpdir(), 'orvel-updates-'));
const installed = join(folder, 'installed/orvel');
const packed = (version: string) => join(folder, `Vexlon-Orvel-${version}.run`);
let app: StartedApp;
let makersKey: PrivateKey;
let good: Release;
/**
 * What the feed offers at the moment. Undefined makes it answer with an empty list, which the app
 * shows as no update.
 */
let release: Release | undefined;
let feed: string;
let requests = 0;
/**
 * Counts the faulty downloads whose connection was closed, by either side.
 */
let brokenOff = 0;

const server = createServer(({ url = '', headers }, response) => {
  requests += 1;
  // A request without a user agent is refused, so the app has to send one.
  if (!headers['user-agent']) return void response.writeHead(403).end();
  if (!release) return void response.end('[]');
  const { version, content, signature, fault } = release;
  const name = `Vexlon-Orvel-${version}.run`;
  // The signature is listed only if the release has one. The addresses point to /moved, so each
  // download must follow a redirect to /files first.
  const assets = [name, ...(signature ? [`${name}.asc`] : [])].map((name) => ({
    name,
    browser_download_url: `${feed}/moved/${name}`,
  }));
  const record = { tag_name: `v${version}`, published_at: '2026-01-01', assets };
  // The bare path gives a list, and a longer one under it gives the single release.
  if (url.startsWith('/releases')) response.end(JSON.stringify(url === '/releases' ? [record] : record));
  else if (url.startsWith('/moved'))
    response.writeHead(302, { Location: url.replace('moved', 'files') }).end();
  else if (url.endsWith('.asc')) response.end(signature);
  else if (!fault) response.end(content);
  else {
    // The full length is announced but only half is sent. With "cut" the server then drops the
    // connection; with "stall" it stays open until the app gives up or cancels.
    response.on('close', () => brokenOff++).writeHead(200, { 'Content-Length': content.length });
    response.write(content.subarray(0, content.length / 2), () => fault === 'cut' && response.destroy());
  }
});

const createKey = () => generateKey({ userIDs: [{ name: 'Throwaway' }], format: 'object' });
const signFile = async (binary: Buffer, signingKeys = makersKey) =>
  `${await sign({ message: await createMessage({ binary }), signingKeys, detached: true })}`;

beforeAll(async () => {
  // Port 0 lets the system choose a free port. The feed's address is therefore known only now, and
  // it must be known before the programs are packed.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  feed = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const { privateKey, publicKey } = await createKey();
  makersKey = privateKey;
  const env = {
    ...process.env,
    ORVEL_UPDATE_FEED: feed,
    APP_PUBKEY: publicKey.armor(),
  };
  for (const version of [OLD, NEW])
    await promisify(execFile)('npm', ['run', 'pack', '--', folder], {
      env: { ...env, ORVEL_VERSION: version },
    });
  const content = readFileSync(packed(NEW));
  // The signature is made over the finished file, so it has to come after packing.
  good = { version: NEW, content, signature: await signFile(content) };
  mkdirSync(join(installed, '..'));
}, 300_000);

afterEach(async () => {
  // One test may leave the folder read-only. Without this the next copy into it and the final
  // removal could fail.
  chmodSync(join(installed, '..'), 0o755);
  await app?.stop();
});

afterAll(() => {
  // Connections that are still open, such as a stalled download, would otherwise keep the server
  // from closing.
  server.close().closeAllConnections();
  rmSync(folder, { recursive: true });
});

const click = (name: string) => app.page.getByRole('button', { name, exact: true }).click();
/**
 * Looks inside the dialog only, since the page behind it can have a button of the same name, such
 * as "Leave".
 */
const answer = (name: string) =>
  app.page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

const expectVersion = async (version: string) => {
  await app.page.getByTestId('@orvel/menu/settings-index').click();
  await app.see(`You are currently running version ${version}`);
};

/**
 * The packed file is a shell script with an archive behind it. Everything up to the line that
 * begins with "exec " is cut off, and the rest is piped into the command.
 */
const readPacked = (command: string) =>
  execFileSync('sh', ['-c', `sed '1,/^exec /d' '${packed(NEW)}' | ${command}`], { encoding: 'utf8' });

test('the packed program carries no firmware of the software device', () => {
  const names = readPacked('tar -tz').split('\n');
  expect(names).toContain('./build/static/connect/data/firmware/2/releases.json');
  expect(names.filter((name) => name.endsWith('.bin'))).toEqual([]);
});

test("a page that was built where NODE_ENV is set has React's version for use", () => {
  // Vitest sets this variable and the packing inherits it, which is the condition under test.
  expect(process.env.NODE_ENV).toBe('test');
  // The searched text occurs in React's development build. When grep counts 0 it also exits with
  // 1, and "|| true" keeps that from being thrown as an error.
  expect(readPacked('tar -xzO ./build/js | grep -ac "was not wrapped in act" || true').trim()).toBe('0');
});

const start = async (offered?: Release) => {
  // Set before the start, because the app asks the feed on its own once it runs.
  release = offered;
  copyFileSync(packed(OLD), installed);
  // Root would write into a folder that is read-only.
  const asUser = process.getuid?.() === 0 ? ['setpriv', '--bounding-set=-dac_override'] : [];
  app = await startApp({ program: 'real', scene: 'empty', command: [...asUser, installed] });
  await app.passWelcome();
  await expectVersion(OLD);
};

test('an update is found, downloaded and installed with a restart', async () => {
  await start();
  const [id = ''] = app.display.xdotool('search', '--name', 'Vexlon Orvel').split('\n');
  // An unusual size, so that finding it again after the restart can't be a coincidence of
  // defaults.
  app.display.xdotool('windowsize', id, '1111', '811');
  await click('Check for updates');
  await app.see('No new updates available');
  release = good;
  await click('Check for updates');
  await click('Update available');
  await app.see('Update downloaded');
  await app.picture('update-ready');
  await answer('Restart & Update');
  await app.followRestart();
  await app.see(`New version (${NEW}) installed`);
  await expect.poll(() => app.page.evaluate(() => [outerWidth, outerHeight])).toEqual([1111, 811]);
  await expectVersion(NEW);
  expect(
    readdirSync(join(app.home, 'cache/orvel/programs')).filter((name) => name.startsWith(NEW)),
  ).toHaveLength(1);
  // The menu entry must name the installed file and not the copy in the cache folder.
  const entry = join(app.home, 'data/applications/orvel.desktop');
  await expect.poll(() => readFileSync(entry, 'utf8')).toContain(`Exec=${installed} %u`);
  expect(app.errors).toEqual([]);
});

test('an update that is put off is installed at quit, or the next start tells that it failed', async () => {
  await start(good);
  // The first round makes the folder read-only, so installing at quit fails and the next start
  // must say so. The second round opens the folder, and the same update goes through.
  for (const isFolderOpen of [false, true]) {
    await click('Update available');
    await click('Update on next launch');
    chmodSync(join(installed, '..'), isFolderOpen ? 0o755 : 0o555);
    await app.restart();
    if (isFolderOpen) break;
    await app.see('The update couldn’t be installed');
    await app.picture('update-not-installed');
    await expectVersion(OLD);
  }
  await expectVersion(NEW);
  expect(readdirSync(join(app.home, 'cache/orvel/programs'))).toEqual([expect.stringContaining(NEW)]);
});

test('early access offers a pre-release, its button cancels the download, and a dead Tor lets no check out', async () => {
  // The stalled download never completes, so its progress stays on screen long enough to be
  // checked.
  await start({ ...good, version: '23.0.0-beta.1', fault: 'stall' });
  await click('Check for updates');
  await app.see('No new updates available');
  await click('Join');
  await app.page.getByText('I understand this allows me').click();
  await app.picture('update-early-access');
  await click('Join the Program');
  await click('Check for updates now');
  await click('Update available');
  await app.see(/\d [KM]?B \/ [\d.]+ MB/);
  await app.picture('update-downloading');
  await app.page.keyboard.press('Escape');
  // Taken after Escape, which must only hide the dialog: the connection has to break because of
  // "Leave", one more time than before.
  const before = brokenOff;
  await click('Leave');
  await expect.poll(() => brokenOff).toBe(before + 1);
  await app.see('Are you sure you want to leave');
  await app.picture('update-leave');
  await answer('Leave');
  await app.picture('update-left');
  await answer('Close');

  await app.page.getByTestId('@settings/general/tor-address').fill('127.0.0.1:9');
  await app.page.getByRole('switch', { name: 'Tor', exact: true }).click();
  await app.see('as onion links');
  // With Tor switched on and unreachable, the check must fail without falling back to a direct
  // request, so the count may not move.
  const asked = requests;
  await click('Check for updates');
  await app.see('Auto updater error (checking)');
  expect(requests).toBe(asked);
});

test('nothing but the makers’ new file takes the program’s place', { timeout: 400_000 }, async () => {
  await start();
  const old = readFileSync(packed(OLD));
  const changed = Buffer.from(good.content);
  // Flips the lowest bit of the last byte. The length stays the same, so only a check of the
  // content can notice.
  changed.writeUInt8(changed.at(-1)! ^ 1, changed.length - 1);
  // Each case replaces some fields of the good release. Those with beforeInstall download properly
  // and must fail at installing; the others must fail before that.
  const cases: Record<string, Partial<Release> & { beforeInstall?(): void }> = {
    'another key': { signature: await signFile(good.content, (await createKey()).privateKey) },
    'no signature': { signature: undefined },
    'a changed byte': { content: changed },
    'an old signed file': { content: old, signature: await signFile(old) },
    'a cut download': { fault: 'cut' },
    'a file swapped after its check': {
      beforeInstall: () => writeFileSync(join(app.dataFolder, 'update.run'), changed),
    },
    'a read-only folder': { beforeInstall: () => chmodSync(join(installed, '..'), 0o555) },
  };
  for (const [name, { beforeInstall, ...fields }] of Object.entries(cases)) {
    await app.page.getByRole('button', { name: 'Check for updates' }).waitFor();
    // An explicit undefined also overrides, which is how the signature is dropped in one case.
    release = { ...good, ...fields };
    await click('Check for updates');
    await click('Update available');
    if (beforeInstall) {
      await app.see('Update downloaded');
      beforeInstall();
      await answer('Restart & Update');
    }
    await app.see(beforeInstall ? 'The update couldn’t be installed' : 'Auto updater error');
    release = undefined;
    const asked = requests;
    await app.restart();
    await expectVersion(OLD);
    // Waits for the check that the restarted app makes by itself, while nothing is offered.
    // Otherwise that late request could meet the release of the next case.
    await expect.poll(() => requests).toBeGreaterThan(asked);
    expect(readFileSync(installed).equals(old), name).toBe(true);
  }
});
