/*
 * Checks what the page can reach of the system, the network and the daemon, and how the program
 * reports what it has blocked. One display and one desktop serve all the tests, so a test has to
 * leave the page usable and close the messages it has caused. Functions given to `desktop.run`
 * work on the page's `window` and take values from the test as an argument. What they return is
 * compared here, together with the window titles on the display and the lines of the log.
 */
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest';
import { pressUntil } from '../testing/pressUntil.ts';
import { type Desktop, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';

/**
 * The query is there to be searched for in the log later: the host may be named, the token may
 * not.
 */
const BLOCKED = 'https://blocked.example/?token=secret';
/**
 * Source text that is pasted into the scripts of the frame and the workers. Its promise turns
 * success and failure alike into a word, so an answer comes back either way.
 */
const ASK = `fetch('${BLOCKED}').then(() => 'passed', () => 'failed')`;

let display: Display;
let desktop: Desktop;

beforeAll(async () => {
  display = await startDisplay();
  desktop = await startDesktop({
    display,
    programs: { 'bridge/brenikd': undefined },
    files: {
      'frame.html': '<!doctype html><script src="/js/frame.js"></script>',
      'js/frame.js': `${ASK}.then((answer) => parent.postMessage(answer, '*'))`,
      'js/worker.js': `${ASK}.then((answer) => postMessage(answer))`,
      'js/late.js': `onmessage = () => setTimeout(() => fetch('https://late.example/').catch(() => {}), 500); postMessage('ready')`,
      'js/shared.js': `onconnect = ({ ports }) => ${ASK}.then((answer) => ports[0].postMessage(answer))`,
      '../outside.txt': 'a secret',
    },
  });
});

// The desktop goes first, as its windows are on the display.
afterAll(async () => {
  await desktop.stop();
  display.stop();
});

describe('the page reaches nothing of the system', () => {
  // Each attempt runs in the page, and its outcome is compared with the entry of the same name in
  // `answers`. An attempt without an entry there has to end quietly with no value: a thrown error
  // would show up as its message.
  const attempts: Record<string, () => unknown> = {
    'Node in the page': () => ['require', 'process', 'module'].filter((name) => name in window).length,
    'the binding of the shell': () =>
      Object.getOwnPropertyNames(window).filter((name) => /orvel|shell/i.test(name)).length,
    'a file by its address': () => fetch('file:///etc/passwd').then((answer) => answer.text()),
    'a file beside the page': () => fetch('/..%2foutside.txt').then(({ status }) => status),
    'a frame with a file': () => {
      const frame = document.createElement('iframe');
      frame.src = 'file:///etc/passwd';
      document.body.append(frame);
      // The expected answer is an empty text, not undefined: `contentDocument` is null for a
      // document that the page may not read, so the frame has to be left with a blank one.
      return new Promise((resolve) =>
        setTimeout(() => resolve(frame.contentDocument?.body.textContent), 500),
      );
    },
    'a change of the api': () => {
      // Assigning to a frozen object throws in strict code and is ignored elsewhere. Both are
      // fine, as the address that is returned afterwards decides.
      try {
        window.desktopApi.getTorAddress = () => 'changed';
      } catch {
        // Frozen.
      }
      return window.desktopApi.getTorAddress();
    },
    'the api in an embedded page': () => {
      const frame = document.createElement('iframe');
      frame.src = '/frame.html';
      document.body.append(frame);
      return new Promise((resolve) => {
        frame.onload = () => resolve(typeof frame.contentWindow?.desktopApi);
      });
    },
    'another channel': () =>
      new Promise((resolve) => {
        document.addEventListener('orvel-answer', (event) => resolve((event as CustomEvent).detail), {
          once: true,
        });
        // The events are sent by hand, past the functions of `desktopApi`. The last two names
        // exist on ordinary objects, so looking a channel up as a plain property would find
        // something that was not meant as a channel.
        for (const channel of ['shell/open', 'metadata/read/..', 'constructor', '__proto__'])
          document.dispatchEvent(
            new CustomEvent('orvel-request', {
              detail: JSON.stringify({ type: 'request', id: 9999, channel, values: [] }),
            }),
          );
        setTimeout(() => resolve('no answer'), 500);
      }),
    'values that are none': () => {
      // JSON leaves out a key whose value is undefined, so the first message has no `values` at
      // all and the second has a number in place of a list.
      for (const values of [undefined, 5])
        document.dispatchEvent(
          new CustomEvent('orvel-request', {
            detail: JSON.stringify({ type: 'message', channel: 'tor/toggle', values }),
          }),
        );
    },
    'another kind of message': () => {
      // If this were obeyed, the program would end, which the check of `exitCode` after each
      // attempt would notice.
      document.dispatchEvent(
        new CustomEvent('orvel-request', { detail: JSON.stringify({ type: 'role', role: 'quit' }) }),
      );
    },
    'another channel to hear': () => {
      window.desktopApi.on('app/restart', () => {});
    },
    'a label file of another name': () => window.desktopApi.metadataRead({ file: '../settings.json' }),
    'a label file of no bytes': () =>
      window.desktopApi.metadataWrite({ file: `${'a'.repeat(64)}.mtdt`, content: 'abc' }),
  };
  const answers: Record<string, unknown> = {
    'a frame with a file': '',
    'Node in the page': 0,
    'the binding of the shell': 0,
    'a file by its address': 'TypeError: Failed to fetch',
    'a file beside the page': 404,
    'a change of the api': '127.0.0.1:9050',
    'the api in an embedded page': 'undefined',
    'another channel': 'no answer',
    'a label file of another name': { success: false, error: 'This is not the name of a label file' },
    'a label file of no bytes': {
      success: false,
      error: 'The content of a label file has to be whole bytes in hexadecimal',
    },
  };

  test.each(Object.keys(attempts))('%s', async (name) => {
    const answer = await desktop.run(attempts[name]!).catch(({ message }: Error) => message);
    // null counts as undefined here, so that an attempt without a value matches a name that is
    // missing from `answers`.
    expect(answer ?? undefined).toEqual(answers[name]);
    expect(desktop.process.exitCode).toBeNull();
  });
});

test('ten requests to a blocked host all fail and show one message', async () => {
  const results = await desktop.run(async (address) => {
    const ask = () => fetch(address).then(...[() => 'passed', () => 'failed']);
    const frame = document.createElement('iframe');
    const framed = new Promise((resolve) => {
      // The listener is in place before the frame gets its address, so the answer can't come too
      // early.
      window.addEventListener('message', ({ data }) => resolve(data), { once: true });
    });
    frame.src = '/frame.html';
    document.body.append(frame);
    const worker = new Worker('/js/worker.js');
    const shared = new SharedWorker('/js/shared.js');
    const heard = (port: Worker | MessagePort) =>
      new Promise((resolve) => {
        // Setting `onmessage` also starts the port of a shared worker; with `addEventListener` it
        // would need a call of `start`.
        port.onmessage = ({ data }: MessageEvent) => resolve(data);
      });
    // Seven from the page and one each from the frame, the worker and the shared worker make the
    // ten.
    return Promise.all([...Array.from({ length: 7 }, ask), framed, heard(worker), heard(shared.port)]);
  }, BLOCKED);
  expect(results).toEqual(Array(10).fill('failed'));
  const title = 'Orvel blocked a request to blocked.example.';
  await until('the message', () => display.titles().includes(title));
  // Leaves time for further messages to open, as the first one alone would satisfy the wait above.
  await wait(500);
  expect(display.titles().filter((shown) => shown !== 'Vexlon Orvel')).toEqual([title]);
  expect(desktop.lines.join()).not.toContain('secret');
  await pressUntil(display, 'Return', 'the end of the message', () => !display.titles().includes(title));
});

test('a message shows while the page hangs, which is reported', async () => {
  // The page waits for an answer that comes when the test has seen enough.
  let release = () => {};
  const server = createServer((_, response) => {
    // The server has another origin than the page, which may read the answer only with this
    // header.
    response.setHeader('Access-Control-Allow-Origin', '*');
    release = () => response.end();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  // Also runs when a check fails, so that the page doesn't go on hanging in the tests that follow.
  onTestFinished(() => {
    release();
    server.close();
  });
  await desktop.run(
    (address) =>
      new Promise<void>((resolve) => {
        const worker = new Worker('/js/late.js');
        // A worker only starts with the page's help, so the page hangs once it has.
        worker.onmessage = () => {
          // The order matters: `resolve` and the pause let the answer of `run` leave the page
          // first. Then the worker is told to go, and the synchronous request blocks the page. The
          // worker's own request follows 500 ms later, while the page hangs.
          resolve();
          setTimeout(() => {
            worker.postMessage('go');
            const request = new XMLHttpRequest();
            request.open('GET', address, false);
            request.send();
          }, 100);
        };
      }),
    `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
  );
  const title = 'Orvel blocked a request to late.example.';
  await until('the message', () => display.titles().includes(title));
  await pressUntil(display, 'Escape', 'the end of the message', () => !display.titles().includes(title));
  await desktop.logged('Unresponsive');
  // Shows that the message was opened and closed while the page was still stuck, as the server is
  // released only on the next line.
  expect(desktop.lines.join()).not.toContain('Responsive again');
  release();
  await desktop.logged(/Responsive again after \d+\.\ds/);
  // By now the page has opened the message's window as well, which nobody needs any more.
  await wait(500);
  expect(display.titles()).toEqual(['Vexlon Orvel']);
});

test('every page carries the content policy, and routes show the application', async () => {
  const [policy, fallback, missing] = await desktop.run(async () => {
    const route = await fetch('/');
    // Has to listen before the script is added, or the violation would go unheard.
    const violation = new Promise((resolve) => {
      document.addEventListener(
        'securitypolicyviolation',
        ({ violatedDirective }) => resolve(violatedDirective),
        {
          once: true,
        },
      );
    });
    document.body.append(
      Object.assign(document.createElement('script'), { textContent: 'window.notes = []' }),
    );
    return [route.headers.get('Content-Security-Policy'), await violation, (await fetch('/accounts')).status];
  });
  expect(policy).toBe(
    "default-src 'self';connect-src *;img-src 'self' data: *.vexlon.example *.vexlon.onion *.swapry.example",
  );
  // The policy has no directive for scripts, so `default-src` applies, but browsers report an
  // inline script as `script-src-elem`. Fetching a route gives 404, whereas navigating to one
  // below shows the application.
  expect([fallback, missing]).toEqual(['script-src-elem', 404]);
  await desktop.leave(() => location.assign('/accounts/send?x=1#/btc/0'));
  // The line has to end with the path, so the query and the fragment stay out of the log, though
  // the page keeps both in its address.
  expect(desktop.lines.some((line) => line.endsWith('Navigate to http://localhost/accounts/send'))).toBe(
    true,
  );
  expect(await desktop.run(() => [location.href, typeof window.desktopApi])).toEqual([
    'http://localhost/accounts/send?x=1#/btc/0',
    'object',
  ]);
});

test("the page talks to the daemon under the application's origin", async () => {
  const answer = await desktop.run(async () => {
    // Allows about five seconds for the daemon to start. Only a failed request is tried again; if
    // all fail, the answer is undefined and the check below fails.
    for (let attempt = 0; attempt < 50; attempt += 1) {
      const version = await fetch('http://127.0.0.1:21325/', { method: 'POST' }).then(
        (reply) => reply.json(),
        () => undefined,
      );
      if (version) return version;
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
  });
  expect(answer).toMatchObject({ configured: true });
});

test('label files hold bytes', async () => {
  const file = `${'0a'.repeat(32)}.mtdt`;
  const answers = await desktop.run(
    async (name) => [
      await window.desktopApi.metadataRead({ file: name }),
      await window.desktopApi.metadataWrite({ file: name, content: '00ff0d0a' }),
      await window.desktopApi.metadataRead({ file: name }),
    ],
    file,
  );
  // Reading a file that doesn't exist yet is a success without a payload, not an error.
  expect(answers).toEqual([{ success: true }, { success: true }, { success: true, payload: '00ff0d0a' }]);
  const stored = readFileSync(join(desktop.folder, 'config/orvel/labels', file));
  // `00ff0d0a` becomes four bytes. A zero, a byte that is invalid in UTF-8 and a line end would
  // expose any handling as text.
  expect([...stored]).toEqual([0, 255, 13, 10]);
});

test('installs the shipped rules, whatever lay in their place', async () => {
  const copy = join(desktop.folder, 'config/orvel/51-brenik.rules');
  const install = () => desktop.run(() => window.desktopApi.installUdevRules());
  expect(await install()).toEqual({ success: true });
  const shipped = readFileSync(join(desktop.folder, 'build/static/bin/udev/51-brenik.rules'), 'utf8');
  // The second installation has to replace this, or a changed copy would be installed with the
  // user's password.
  desktop.overwrite('config/orvel/51-brenik.rules', 'RUN+="something else"');
  expect(await install()).toEqual({ success: true });
  expect(readFileSync(copy, 'utf8')).toBe(shipped);
  expect(desktop.calls('pkexec')).toEqual(Array(2).fill(`cp ${copy} /etc/udev/rules.d/51-brenik.rules`));
  expect(existsSync('/etc/udev/rules.d/51-brenik.rules')).toBe(false);
  for (const [code, error] of [
    [126, 'pkexec authentication dialog dismissed'],
    [127, 'pkexec exit with code 127'],
  ] as const) {
    desktop.overwrite('path/pkexec', `#!/bin/sh\nexit ${code}\n`);
    expect(await install()).toEqual({ success: false, error });
  }
});
