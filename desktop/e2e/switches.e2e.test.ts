/*
 * Checks what the switches of a start change, how the development program loads its page from a
 * server, and what a user is told when the program can't run. Each test starts its own desktop
 * with its own arguments. Effects are checked where they leave a trace: in the page, the log, the
 * settings file, the ports of the daemon and Tor, and the calls of outside programs such as
 * `xdg-open`.
 */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { probe } from '../processes/probe.ts';
import { pressUntil } from '../testing/pressUntil.ts';
import { type Desktop, nodeProgram, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';

let display: Display;
let desktop: Desktop;

beforeAll(async () => {
  display = await startDisplay();
});

afterEach(() => desktop.stop());
afterAll(() => display.stop());

/** Answers every message box with its second button, or its only one, and notes what it was asked. */
const ANSWER = `#!/bin/sh
printf '%s|' "$@" | tr '\\n' ' ' >> "$HOME/questions"
echo $(($# > 2))`;

test('the switches of a start hold, and the shipped programs run', async () => {
  desktop = await startDesktop({
    display,
    args: [
      'bitcoin:mkpZ',
      '--disable-csp',
      '--tor',
      '--bridge-dev',
      '--log-level=info',
      '--log-write',
      '--log-ui',
      '--log-file=log.txt',
      '--log-path=.',
    ],
    env: { ORVEL_MESSAGE_BOX: './answer' },
    // With a file in the place of its folder, the program can't be put into the system's menu.
    files: { '../answer': ANSWER, '../data': '' },
    programs: { 'bridge/brenikd': undefined },
  });
  const readAddresses = () =>
    desktop.run(
      () =>
        new Promise((resolve) => {
          window.desktopApi.once('protocol/open', resolve);
        }),
    );
  // The address is there although the page asks for it only now, and again after the reload: it is
  // kept for a page that begins to listen late.
  expect(await readAddresses()).toBe('bitcoin:mkpZ');
  await desktop.leave(() => location.reload());
  expect(await readAddresses()).toBe('bitcoin:mkpZ');

  await desktop.logged('Not registered with the system');

  const policy = await desktop.run(async () => {
    console.warn('from the page');
    window.open('https://site.example/');
    return (await fetch('/')).headers.get('Content-Security-Policy');
  });
  // Without the policy the header is missing altogether, not just empty.
  expect(policy).toBeNull();
  await until('the address', () => desktop.calls('xdg-open').length > 0);
  // `ANSWER` ends each argument with a bar and turns line ends into spaces. The warning has two
  // arguments and gets 0, its only button. The question has three and gets 1, the second button,
  // so the address is opened.
  expect(await readFile(join(desktop.folder, 'questions'), 'utf8')).toBe(
    'The application is running with CSP disabled. This is a security risk! If this is not intentional, please close the application immediately.|OK|' +
      'The following URL is going to be opened in your browser  https://site.example/|Cancel|Continue|',
  );
  expect(await readFile(join(desktop.folder, 'log.txt'), 'utf8')).toMatch(
    /WARN\(ui-log\): from the page - http/,
  );
  // `--tor` lasts beyond this start, as it is written to the settings.
  const settings = JSON.parse(await readFile(join(desktop.folder, 'config/orvel/settings.json'), 'utf8'));
  expect(settings.torSettings).toEqual({ running: true, address: '127.0.0.1:9050' });

  await desktop.logged('(process-brenikd): - Params: -e,21324');
  await until('the daemon', () => probe(21325, 'POST').catch(() => undefined));
  // Tor's SOCKS port answers a plain web request with an error whose status text begins with
  // `Tor`, which shows that the real program is listening.
  const { statusText } = await until('Tor', () => probe(9050, 'GET').catch(() => undefined));
  expect(statusText).toMatch(/^Tor /);
});

test('the development program takes its page from a server', async () => {
  // Listens before the program starts, which asks for its page right away. A file that can't be
  // read gives an empty answer.
  const server = createServer(async (request, response) => {
    const path = request.url === '/' ? '/index.html' : request.url!;
    response.setHeader('Content-Type', path.endsWith('.js') ? 'text/javascript' : 'text/html');
    response.end(await readFile(join(desktop.folder, 'build', path)).catch(() => ''));
  }).listen(8000, '127.0.0.1');
  desktop = await startDesktop({ display, program: 'orvel-dev.js', args: ['bitcoin:mkpZ'] });
  const addresses = await desktop.run(
    () =>
      new Promise((resolve) => {
        const heard: unknown[] = [];
        window.desktopApi.on('protocol/open', (address: string) => {
          heard.push(address);
          // Waits half a second after an address and then hands over the whole list, so an address
          // that is delivered twice would be seen.
          setTimeout(resolve, 500, heard);
        });
      }),
  );
  expect(addresses).toEqual(['bitcoin:mkpZ']);
  expect(await desktop.run(() => location.href)).toBe('http://localhost:8000/');
  await desktop.logged('Loading 21 modules');
  await pressUntil(display, 'F12', 'the dev tools', () =>
    desktop.lines.some((line) => line.includes('Dev tools opened')),
  );
  // The port has to be free again, because the next test relies on nobody answering there.
  server.close();
  server.closeAllConnections();
});

test('reports a page that is not there', async () => {
  desktop = await startDesktop({ display, program: 'orvel-dev.js', args: [] });
  await desktop.logged('Failure to load http://localhost:8000/ (');
});

/** A browser that does nothing but tell its version. */
const OLD_BROWSER = nodeProgram(`
  const { createReadStream, writeSync } = require("fs");
  createReadStream("", { fd: 3 }).on("data", (data) => {
    for (const message of String(data).split("\\0").filter(Boolean)) {
      const result = { product: "Chrome/120.0.6099.1", userAgent: "" };
      writeSync(4, JSON.stringify({ id: JSON.parse(message).id, result }) + "\\0");
    }
  });`);

test.each([
  {
    fault: 'no screen',
    name: ':9999',
    files: undefined,
    text: /Chromium showed no window.*Missing X server/,
  },
  {
    fault: 'an old browser',
    name: undefined,
    files: { '../path/chromium': OLD_BROWSER },
    text: /Install Chromium \d+ or newer: \/.*\/chromium is Chrome\/120/,
  },
])('with $fault it says what is missing, also when it was started from a menu', async (example) => {
  // The default applies when `name` is undefined, so the old browser gets the real screen and
  // fails for its version alone.
  const { name = display.name, files, text } = example;
  desktop = await startDesktop({ display: { ...display, name }, args: [], files });
  await desktop.ended();
  expect(desktop.process.exitCode).toBe(1);
  expect(desktop.lines.join()).toMatch(text);
  // Someone who starts the program from a menu sees no terminal, so the same text has to go out as
  // a notification.
  expect(desktop.calls('notify-send').join()).toMatch(text);
});
