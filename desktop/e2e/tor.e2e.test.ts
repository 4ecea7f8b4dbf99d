/*
 * Starts the desktop program on a test display and checks where its requests go with Tor on, off,
 * switched in mid-run and set to a damaged address. The page is made to ask for hosts with telling
 * names; a small SOCKS server in this process notes each name in `hosts` and refuses the
 * connection. Where the tests have a network of their own, a packet watch also shows what goes
 * past that server. The tests share one `desktop` and run in order: the damaged-address test
 * replaces it, and the last test goes on with that replacement.
 */
import { once } from 'node:events';
import { mkdirSync, rmdirSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { pressUntil } from '../testing/pressUntil.ts';
import { type Desktop, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';
import { hasOwnNetwork, watchPackets } from '../testing/watchPackets.ts';

let display: Display;
let desktop: Desktop;
/** Hosts that the counting proxy was asked for. */
const hosts: string[] = [];
let address: string;
/** What goes past the proxy, by itself or from the browser. Only root's tests have a network to see it on. */
let watch: Awaited<ReturnType<typeof watchPackets>> | undefined;

/**
 * Speaks just enough SOCKS5 to learn a name. The first chunk is taken as the greeting and answered
 * with "no authentication"; the second is the request. Byte 3 tells the kind of address: for a
 * name, byte 4 holds its length, so `socket-on.example` has 17 there and is read from bytes 5 to
 * 21. Anything else is noted as `address …`, without the two port bytes at the end, and so fails a
 * comparison with names.
 */
const proxy = createServer((socket) => {
  let isGreeted = false;
  socket.on('error', () => {});
  socket.on('data', (data) => {
    if (!isGreeted) {
      isGreeted = true;
      socket.write(Buffer.from([5, 0]));
      return;
    }
    hosts.push(
      data[3] === 3 ? data.subarray(5, 5 + data[4]!).toString() : `address ${data.subarray(4, -2).join('.')}`,
    );
    // The refusal makes the page's requests fail soon, which is what `requestAll` waits for.
    socket.end(Buffer.from([5, 4, 0, 1, 0, 0, 0, 0, 0, 0]));
  });
});

beforeAll(async () => {
  // Watching starts before the program does, so that packets sent during its start are caught too.
  if (hasOwnNetwork()) watch = await watchPackets();
  display = await startDisplay();
  // Port 0 lets the system pick a free one. It is known only once the server listens, and the
  // settings below need it.
  proxy.listen(0, '127.0.0.1');
  await once(proxy, 'listening');
  address = `127.0.0.1:${(proxy.address() as AddressInfo).port}`;
  desktop = await startDesktop({ display, settings: { torSettings: { running: true, address } } });
});

afterAll(async () => {
  await desktop.stop();
  display.stop();
  proxy.close();
  watch?.stop();
});

/** One request of each kind that a page can make, each to a host of its own. */
const requestAll = (name: string) =>
  desktop.run(async (part) => {
    const image = new Image();
    image.src = `https://image-${part}.vexlon.example/a.png`;
    const sockets = [`wss://socket-${part}.example/`, `ws://server-${part}.onion/`].map(
      (server) => new WebSocket(server),
    );
    // Each request is expected to fail: an image that loaded or a socket that stayed open would
    // leave this waiting until the test times out.
    await Promise.all([
      fetch(`https://fetch-${part}.vexlon.example/`).catch(() => {}),
      fetch(`http://plain-${part}.vexlon.onion/`).catch(() => {}),
      new Promise((resolve) => {
        image.onerror = resolve;
      }),
      ...sockets.map(
        (socket) =>
          new Promise((resolve) => {
            socket.onclose = resolve;
          }),
      ),
    ]);
    const peer = new RTCPeerConnection({ iceServers: [{ urls: `stun:stun-${part}.example` }] });
    // Without a channel or media there would be nothing to gather candidates for, and the empty
    // list would prove nothing.
    peer.createDataChannel('x');
    await peer.setLocalDescription();
    // Gathering may be complete before the handler is set, or may never complete; the timer ends
    // the wait in both cases.
    await new Promise((resolve) => {
      peer.onicegatheringstatechange = () => peer.iceGatheringState === 'complete' && resolve(undefined);
      setTimeout(resolve, 500);
    });
    const { sdp = '' } = peer.localDescription ?? {};
    peer.close();
    return sdp.match(/candidate:.*/g) ?? [];
  }, name);

test('with Tor on, everything leaves through the proxy with its name unresolved', async () => {
  expect(await requestAll('on')).toEqual([]);
  // A host may be asked for more than once and in any order, hence the set and the sorting.
  expect([...new Set(hosts)].sort()).toEqual([
    'fetch-on.vexlon.example',
    'image-on.vexlon.example',
    'plain-on.vexlon.onion',
    'server-on.onion',
    'socket-on.example',
  ]);
  expect(watch?.leaving ?? []).toEqual([]);
});

test("the browser itself calls nobody, and the user is asked before the system's browser does", async () => {
  // Emptied in place, because the proxy keeps pushing to this same array.
  hosts.length = 0;
  await desktop.run(() => {
    document.body.innerHTML = `<form>
      <textarea></textarea>
      <input autocomplete="username"><input type="password" autocomplete="new-password"><button>Go</button>
    </form>`;
    const form = document.querySelector('form')!;
    form.querySelector('textarea')!.focus();
    // Removing the form and changing the address without a load looks to the browser like a
    // successful sign-in, the moment at which it would deal with the password.
    form.onsubmit = () => {
      form.remove();
      history.pushState(null, '', '/done');
      return false;
    };
  });
  // The first word typed used to fetch a dictionary, and what was sent as a password was looked up among stolen ones.
  display.xdotool('type', 'some words ');
  display.xdotool('key', 'Tab');
  display.xdotool('type', 'alice@mail.example');
  display.xdotool('key', 'Tab');
  display.xdotool('type', 'password1');
  display.xdotool('key', 'Return');
  // Requests that must not happen give no signal to wait for, so they get a second to show up.
  await wait(1000);
  await desktop.run(() => {
    window.open('https://site.example/?a=1');
  });
  const title = 'The following URL is going to be opened in your browser';
  await until('the question', () => display.titles().includes(title));
  await pressUntil(display, 'Escape', 'the end of the question', () => !display.titles().includes(title));
  expect(desktop.calls('xdg-open')).toEqual([]);
  await desktop.run(() => {
    window.open('https://site.example/?a=1');
  });
  // A visible title is not enough here: the keys are sent just once, so the question must already
  // be taking them.
  await until('the question', () => display.takesKeys(title));
  display.xdotool('key', 'Right', 'Return');
  await until('the address', () => desktop.calls('xdg-open').length > 0);
  expect(desktop.calls('xdg-open')).toEqual(['https://site.example/?a=1']);
  expect([...hosts, ...(watch?.leaving ?? [])]).toEqual([]);
});

test('an address that is none is refused; a change and the switch hold at once, but no onion name leaves without Tor', async () => {
  const read = () => desktop.run(() => window.desktopApi.getTorAddress());
  for (const wrong of ['', 'localhost', 'a:1;direct://'])
    await desktop.run((text) => window.desktopApi.setTorAddress(text), wrong);
  // None of the three wrong values has replaced the address that the program was started with.
  expect(await read()).toBe(address);
  hosts.length = 0;
  await desktop.run(() => window.desktopApi.toggleTor(false));
  await requestAll('off');
  expect(hosts).toEqual([]);
  const findPackets = (name: string) => watch!.leaving.filter((packet) => packet.includes(name));
  if (watch) {
    // Once the ordinary name has been seen, the watch has caught up with this round, and the lack
    // of onion names means something.
    await until('the question for an ordinary name', () => findPackets('socket-off').length > 0);
    expect(findPackets('onion')).toEqual([]);
  }
  await desktop.run(() => window.desktopApi.toggleTor(true));
  await requestAll('again');
  expect(hosts).toContain('socket-again.example');
  // The list was last emptied before Tor went off, so a late request such as
  // `fetch-off.vexlon.example` would be found here.
  expect(hosts.filter((host) => !host.includes('-again.'))).toEqual([]);
});

test('a damaged address lets nothing out', async () => {
  // The old program ends before the list is emptied, so none of its requests can be counted for
  // the new one.
  await desktop.stop();
  hosts.length = 0;
  desktop = await startDesktop({
    display,
    settings: { torSettings: { running: true, address: address.replace(':', ';') } },
  });
  await requestAll('damaged');
  expect(hosts).toEqual([]);
});

test('a switch that cannot be saved holds for this run, and says so', async () => {
  await desktop.run(() => window.desktopApi.toggleTor(true));
  // The status comes as an event, so the listener is set before the question is sent.
  const getStatus = () =>
    desktop.run(
      () =>
        new Promise((resolve) => {
          window.desktopApi.once('tor/status', resolve);
          window.desktopApi.getStatus();
        }),
    );
  await expect.poll(getStatus).toBe(true);
  // Where the new file would be written, as on a full disk, nothing can be.
  const draft = join(desktop.folder, 'config/orvel/settings.json.new');
  // A folder in the place of the draft makes writing the file fail, whatever rights the user has.
  mkdirSync(draft);
  await desktop.run(() => window.desktopApi.toggleTor(false));
  const isShown = () => display.titles().some((title) => title.includes("couldn't be saved"));
  await until('the message', isShown);
  await pressUntil(display, 'Return', 'the end of the message', () => !isShown());
  // The switch is off in the running program although the settings file could not be written.
  expect(await getStatus()).toBe(false);
  rmdirSync(draft);
});
