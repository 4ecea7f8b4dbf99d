/*
 * Runs the program started as `real` end to end and checks which servers its coins talk to. The
 * first test puts a recording SOCKS5 proxy in the path and compares the hosts asked for before and
 * after a server of the user's own is entered. The second gives three coins a loopback server each
 * and sends a payment with every one of them. Both tests assign the shared `app`, which the hook
 * stops after each of them.
 */
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { RECEIVERS } from '@orvel/simulator';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

/**
 * Names under `.example` are reserved and never resolve in public DNS, so only the proxy below can
 * lead to this one.
 */
const OWN_HOST = 'node.home.example';

/** Stands in for Tor: notes every host, and knows the way to the user's own server alone. */
const startProxy = async () => {
  // Tests empty this same array with `length = 0`, so it must stay the one that is returned.
  const hosts: string[] = [];
  const proxy = createServer(async (socket) => {
    // A socket without an 'error' listener would throw the error and end the test process.
    socket.on('error', () => {});
    // SOCKS5 opens with a greeting from the client. The reply 5, 0 means version 5 without
    // authentication.
    await once(socket, 'data');
    socket.write(Buffer.from([5, 0]));
    const [request] = (await once(socket, 'data')) as [Buffer];
    // Version, command, a reserved byte, address type and name length take five bytes, the port
    // the last two. For `node.home.example`, 17 characters, the request is 24 bytes long and the
    // name fills bytes 5 to 21.
    const host = request.subarray(5, -2).toString();
    hosts.push(host);
    // Version, reply code, a reserved byte, address type 1 for IPv4, then four address bytes and
    // two port bytes, all zero.
    const answer = (code: number) => Buffer.from([5, code, 0, 1, 0, 0, 0, 0, 0, 0]);
    // 4 is "host unreachable" in SOCKS5. The host has been noted by now, so refused requests count
    // too.
    if (host !== OWN_HOST) return void socket.end(answer(4));
    socket.write(answer(0));
    const server = connect(request.readUInt16BE(request.length - 2), '127.0.0.1');
    // Nobody listening on the port ends up here. Success has been answered already, so the client
    // just sees its connection close.
    server.on('error', () => socket.destroy());
    socket.pipe(server).pipe(socket);
  });
  // Port 0 lets the system pick a free one, which `address()` can tell only after 'listening'.
  await once(proxy.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void proxy.close());
  return { hosts, address: `127.0.0.1:${(proxy.address() as AddressInfo).port}` };
};

test('the real program reaches a chain through the user’s own server, through Tor, and asks no other', async () => {
  const proxy = await startProxy();
  app = await startApp({ program: 'real' });
  await app.passWelcome();
  const { page, world } = app;
  await page.getByTestId('@orvel/menu/settings-index').click();
  await page.getByTestId('@settings/general/tor-address').fill(proxy.address);
  await page.getByRole('switch', { name: 'Tor', exact: true }).click();
  await app.see('as onion links');
  await page.getByTestId('@orvel/menu/wallet-index').click();
  // Shows that requests do pass through the proxy, without which the empty list at the end would
  // prove nothing.
  await expect.poll(() => proxy.hosts.join(), { timeout: 45_000 }).toMatch(/btc\d\.tallymoor\.onion/);

  const retry = page.getByRole('button', { name: 'Retry' }).first();
  await retry.waitFor();
  await page.getByTestId('@orvel/menu/settings-index').click();
  await page.getByTestId('@settings/menu/settings-coins').click();
  await page.getByTestId('@settings/wallet/network/btc/advance').click();
  const connection = page.getByTestId('@settings/advance/connection');
  const addServer = async (path: string) => {
    await page.getByTestId('@settings/advance/url').fill(`http://${OWN_HOST}:${path}`);
    await page.keyboard.press('Enter');
  };
  // The name is matched in part, so the button is found whatever port and path follow the host.
  const remove = () => page.getByRole('button', { name: `Remove http://${OWN_HOST}` }).click();

  // A dead one, and one that serves another coin.
  for (const path of ['9999/btc', `${world.chain.port}/ltc`]) {
    // Emptied first, so that the poll below can only be satisfied by a request for the server just
    // added.
    proxy.hosts.length = 0;
    await addServer(path);
    await expect.poll(() => proxy.hosts).toContain(OWN_HOST);
    expect(await connection.textContent()).toMatch(/not connected/i);
    await remove();
  }

  await addServer(`${world.chain.port}/btc`);
  await connection.getByText(OWN_HOST).waitFor();
  await app.picture('settings-servers');
  proxy.hosts.length = 0;
  await page.keyboard.press('Escape');
  await page.getByTestId('@orvel/menu/wallet-index').click();
  await retry.click();
  await app.see(/^Received/);
  // The list was emptied after the own server connected, so a match here would be a request made
  // despite it.
  expect(proxy.hosts.filter((host) => host.includes('tallymoor'))).toEqual([]);
  expect(app.errors).toEqual([]);
});

test('with a server of their own for each kind of coin, users of the real program can pay', async () => {
  app = await startApp({ program: 'real' });
  await app.passWelcome();
  const { page, world } = app;
  const byId = (id: string) => page.getByTestId(id);
  const { port } = world.chain;
  // Amounts are strings because they are typed as they stand and looked for again in the notice,
  // as in "12.5 XRP sent from".
  const payments = {
    btc: { name: 'Bitcoin', server: `http://127.0.0.1:${port}/btc`, amount: '0.0012' },
    eth: { name: 'Ethereum', server: `http://127.0.0.1:${port}/eth`, amount: '0.0123' },
    xrp: { name: 'XRP', server: `ws://127.0.0.1:${port}/xrp`, amount: '12.5' },
  } as const;
  await byId('@orvel/menu/wallet-index').click();
  await page.getByRole('button', { name: 'Retry' }).first().waitFor();
  await byId('@orvel/menu/settings-index').click();
  await byId('@settings/menu/settings-coins').click();
  for (const [coin, { name, server }] of Object.entries(payments)) {
    // `setChecked` leaves a switch that is already on as it is, where a click would turn it off.
    await page.getByRole('switch', { name, exact: true }).setChecked(true);
    await byId(`@settings/wallet/network/${coin}/advance`).click();
    await byId('@settings/advance/url').fill(server);
    await page.keyboard.press('Enter');
    await byId('@settings/advance/connection').getByText(server).waitFor();
    await app.picture(`settings-server-${coin}`);
    await page.keyboard.press('Escape');
  }

  // A loopback of the tests' own counts as offline.
  await page.evaluate(() => {
    // An own property hides the getter that `navigator` inherits; the event then tells listeners
    // to look again.
    Object.defineProperty(navigator, 'onLine', { value: true });
    dispatchEvent(new Event('online'));
  });
  for (const [coin, { amount }] of Object.entries(payments)) {
    await byId('@orvel/menu/wallet-index').click();
    await byId(`@account-menu/${coin}/normal/0`).click();
    await byId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
    await byId('@wallet/menu/wallet-send').click();
    // `Object.entries` widens the keys to `string`, hence the cast.
    await byId('outputs[0].address').fill(RECEIVERS[coin as keyof typeof payments]);
    await byId('outputs[0].amount').fill(amount);
    await byId('@send/review-button').click();
    await byId('@modal/send').click();
    if (coin === 'xrp') {
      // The review stays until a ledger holds the payment.
      await expect.poll(async () => (await world.chain.state(coin)).pending.length).toBe(1);
      // Runs once the poll has seen the payment pending, so that there is something to mine.
      await world.mine(coin);
    }
    await app.see(`${amount} ${coin.toUpperCase()} sent from`);
  }
  expect(app.errors).toEqual([]);
});
