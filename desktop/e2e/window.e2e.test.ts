/*
 * Drives the desktop program from outside, with keys, clicks, second starts and calls to its local
 * receiver, and checks its window, page, files and calls to the system's browser. All tests but
 * the last share one running program and the page set up in `beforeAll`, where `window.notes`
 * collects keys and opened addresses. Their order matters: log lines and browser calls are counted
 * from the program's start, the partner test loads another page, and the last test quits the
 * program and starts a second one on the same data folder.
 */
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { pressUntil } from '../testing/pressUntil.ts';
import { type Desktop, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';

let display: Display;
let desktop: Desktop;

beforeAll(async () => {
  display = await startDisplay();
  desktop = await startDesktop({ display });
  // Before that, the second start could become the one that stays.
  await desktop.logged('Application starting');
  // This address is handed over before the page has any listener, so the program has to keep it
  // until the one below is set.
  await desktop.startAgain('bitcoin:early');
  await desktop.run(() => {
    window.notes = [];
    window.addEventListener('keydown', ({ key }) => window.notes.push(key));
    window.desktopApi.on('protocol/open', (...values: unknown[]) => window.notes.push(values));
    document.body.innerHTML = `
      <input id="field" value="a label"> <p id="text">Some text</p>
      <a id="blank" target="_blank" href="https://site.example/blank">blank</a>
      <a id="plain" href="https://site.example/plain">plain</a>`;
  });
});

afterAll(async () => {
  await desktop.stop();
  display.stop();
});

/**
 * Clicks the middle of an element with the real pointer, which needs screen coordinates. What the
 * window has beyond the page is taken to lie above it: with `screenY` 10, an outer height of 750
 * and an inner one of 720, the page starts at 40, and an element at 100 with a height of 20 is
 * clicked at 150. Buttons 1, 2 and 3 are left, middle and right.
 */
const click = async (id: string, button: number) => {
  const [x, y] = await desktop.run((name) => {
    const { x, y, width, height } = document.getElementById(name)!.getBoundingClientRect();
    const top = screenY + outerHeight - innerHeight;
    return [screenX + x + width / 2, top + y + height / 2];
  }, id);
  display.xdotool('mousemove', `${Math.round(x!)}`, `${Math.round(y!)}`, 'click', `${button}`);
  await wait(200);
};

const readField = () => desktop.run(() => (document.getElementById('field') as HTMLInputElement).value);

test('a second start hands its address over though the first is not ready yet', async () => {
  // `splice` also empties the notes, so that the test of the keys finds nothing but keys in them.
  expect(await desktop.run(() => window.notes.splice(0))).toEqual([['bitcoin:early']]);
});

test('is one window that keeps its title', async () => {
  await desktop.run(() => {
    document.title = 'Another title';
  });
  // Joining the titles checks two things at once: a second window would add a comma and its own
  // title.
  await until('the title', () => display.titles().join() === 'Vexlon Orvel');
  expect(await desktop.run(() => [isSecureContext, / Orvel\//.test(navigator.userAgent)])).toEqual([
    true,
    true,
  ]);
});

test("the browser's own keys open nothing, but the page gets them", async () => {
  const keys = [
    'ctrl+n',
    'ctrl+t',
    'ctrl+u',
    'ctrl+h',
    'ctrl+j',
    'ctrl+shift+n',
    'ctrl+shift+i',
    'F1',
    'F12',
  ];
  for (const key of keys) display.xdotool('key', key);
  await wait(500);
  // A window that the browser has opened all the same is closed at once.
  await until('the only window', () => display.titles().join() === 'Vexlon Orvel');
  // Pressing a combination also reports its modifiers, which are left out. With Shift the letter
  // arrives as a capital, hence `N` and `I`.
  expect(
    await desktop.run(() => window.notes.filter((note) => note !== 'Control' && note !== 'Shift')),
  ).toEqual(['n', 't', 'u', 'h', 'j', 'N', 'I', 'F1', 'F12']);
});

test('copying and pasting work with other alphabets', async () => {
  // `dispatchEvent` returns false when a listener has called `preventDefault`, so true here means
  // that the key was kept from the browser. The letters are Cyrillic, so only the key code tells
  // which key it was: 67 and 86 are left to the browser for copying and pasting, 78 is not.
  const isTaken = (key: string, keyCode: number) => {
    const event = new KeyboardEvent('keydown', { key, keyCode, ctrlKey: true, cancelable: true });
    return !window.dispatchEvent(event);
  };
  // The keys of C, V and N with a Russian layout.
  expect(await desktop.run(isTaken, 'с', 67)).toBe(false);
  expect(await desktop.run(isTaken, 'м', 86)).toBe(false);
  expect(await desktop.run(isTaken, 'т', 78)).toBe(true);
});

test('several exports in a row need no answer', async () => {
  await desktop.run(() => {
    // The clicks come from a script, one right after the other, which is where a browser may ask
    // whether to allow several downloads.
    for (const name of ['1.csv', '2.csv']) {
      const link = document.createElement('a');
      link.href = URL.createObjectURL(new Blob([name]));
      link.download = name;
      link.click();
    }
  });
  const folder = join(desktop.folder, 'Downloads');
  // The exact list also rules out leftovers of unfinished downloads.
  await until('the files', () => existsSync(folder) && readdirSync(folder).sort().join() === '1.csv,2.csv');
});

test("the page is told of a file that couldn't be saved", async () => {
  const folder = join(desktop.folder, 'Downloads');
  rmSync(folder, { recursive: true, force: true });
  // With a plain file in the folder's place, the download has nowhere to go.
  writeFileSync(folder, '');
  const ended = await desktop.run(
    () =>
      new Promise((resolve) => {
        // The listener is set before the click, or the event could be missed.
        window.desktopApi.once('download/ended', resolve);
        const href = URL.createObjectURL(new Blob(['3']));
        Object.assign(document.createElement('a'), { href, download: '3.csv' }).click();
      }),
  );
  expect(ended).toEqual({ file: '3.csv', isSaved: false });
});

test("new windows go to the system's browser, and only web addresses do", async () => {
  await click('blank', 1);
  await click('plain', 2);
  const opened = await desktop.run(() => {
    const detached = Object.assign(document.createElement('a'), {
      href: 'https://site.example/detached',
      target: '_blank',
    });
    detached.click();
    // None of these four may reach `xdg-open`; the count of five below leaves no room for them.
    for (const address of ['file:///etc/passwd', 'javascript:alert(1)', 'data:text/html,x', 'ssh://host'])
      window.open(address);
    // Nor does another site take the application's place.
    location.assign('https://site.example/elsewhere');
    return window.open('mailto:a@site.example');
  });
  // The page gets no handle, as no window of its own has been opened.
  expect(opened).toBeNull();
  await until('the addresses', () => desktop.calls('xdg-open').length === 5);
  // The calls may come in any order, so they are compared sorted.
  expect(desktop.calls('xdg-open').sort()).toEqual([
    'https://site.example/blank',
    'https://site.example/detached',
    'https://site.example/elsewhere',
    'https://site.example/plain',
    'mailto:a@site.example',
  ]);
  await until('the end of other windows', () => display.titles().join() === 'Vexlon Orvel');
  expect(await desktop.run(() => location.href)).toBe('http://localhost/');
});

test('the context menu edits the field, and has nothing to offer elsewhere', async () => {
  await click('field', 3);
  // Going up from the top of the menu takes its last entry. The cut that follows empties the whole
  // field, so this entry has to select everything first.
  display.xdotool('key', 'Up', 'Return');
  await click('field', 3);
  display.xdotool('key', 'Down', 'Down', 'Down', 'Return');
  // Each opened menu logs such a line, and two have been opened on the field so far.
  await until('the cut', () => desktop.lines.filter((line) => line.includes('Editable: Yes')).length === 2);
  await wait(300);
  expect(await readField()).toBe('');
  await click('field', 3);
  // One step down is enough now, with the field empty: the entry it reaches puts the cut text
  // back.
  display.xdotool('key', 'Down', 'Return');
  await wait(300);
  expect(await readField()).toBe('a label');
  await click('text', 3);
  await desktop.logged('Editable: No');
  // The body is still the last element of the document, so no menu has been added to the page.
  expect(await desktop.run(() => document.documentElement.lastElementChild?.tagName)).toBe('BODY');
});

test('a second start brings the window to the front and hands it an address', async () => {
  await desktop.run(() => {
    window.notes = [];
  });
  const [id = ''] = display.xdotool('search', '--name', 'Vexlon Orvel').split('\n');
  display.xdotool('windowminimize', id);
  await until('the minimised window', () => display.titles().length === 0);
  await wait(700);
  // Any site can send the browser to the receiver, which must not take the keyboard from it.
  await fetch('http://127.0.0.1:21335/oauth?code=1');
  await wait(300);
  expect(display.titles()).toEqual([]);
  // The message is a warning, while a built program logs only errors unless told otherwise, hence
  // the switch.
  const output = await desktop.startAgain('--log-level=warn', 'BITCOIN:mkpZ?amount=0.1');
  expect(output).toContain('Second instance detected, quitting...');
  await until('the window', () => display.titles().length === 1);
  // The page gets the address with its capitals kept, and without the switch that came before it.
  expect(await desktop.run(() => window.notes)).toEqual([['BITCOIN:mkpZ?amount=0.1']]);
});

test("a partner's return leads to its page, and an authorisation reaches the page", async () => {
  const receive = (path: string) => fetch(`http://127.0.0.1:21335${path}`).then((answer) => answer.text());
  const heard = desktop.run(
    () =>
      new Promise((resolve) => {
        window.desktopApi.once('oauth/response', resolve);
      }),
  );
  // `heard` can't be awaited yet, as it ends only with the answer; the pause lets its listener be
  // set first.
  await wait(200);
  expect(await receive('/oauth?code=1')).toContain('You may now close this window.');
  expect(await heard).toEqual({ search: '?code=1' });

  const path = encodeURIComponent('/coinmarket-redirect/detail/btc/normal/0/x');
  // Announces the one return that the shell is to let through. The path is encoded already and
  // goes into the address as it is.
  const expectReturn = () =>
    desktop.run(async (p) => {
      const receiver = await window.desktopApi.getHttpReceiverAddress('/buy-redirect');
      window.desktopApi.expectReturn(`${receiver}?p=${p}`);
      // Its answer shows that the message before it has arrived.
      await window.desktopApi.getTorAddress();
    }, path);
  await receive(`/buy-redirect?p=${path}`);
  await desktop.logged('Redirect refused: it is not expected');
  await expectReturn();
  // A return to another path is refused but doesn't use up the announcement: the right one is
  // accepted further down without a new `expectReturn`.
  await receive(`/buy-redirect?p=${path.replace('btc', 'eth')}`);
  await desktop.logged('Redirect refused: it is not expected', 2);
  // The page is at work until the shell waits for it.
  await desktop.run(
    () =>
      new Promise<void>((begun) => {
        void navigator.locks.request('unfinished-work', { mode: 'shared' }, async () => {
          begun();
          // The page holds the lock until somebody else queues for it, and only then begins to
          // write. The label file found below thus shows that the shell waited for the work before
          // it left the page.
          while (!(await navigator.locks.query()).pending?.length);
          await window.desktopApi.metadataWrite({ file: `${'1'.repeat(64)}.mtdt`, content: '00' });
        });
      }),
  );
  await desktop.leave(
    (address) => void fetch(address, { mode: 'no-cors', referrerPolicy: 'no-referrer' }),
    `http://127.0.0.1:21335/buy-redirect?p=${path}`,
  );
  expect(existsSync(`${desktop.folder}/config/orvel/labels/${'1'.repeat(64)}.mtdt`)).toBe(true);
  expect(await desktop.run(() => location.href)).toBe(
    'http://localhost/coinmarket-redirect#detail/btc/normal/0/x',
  );
  // The page has been loaded anew, so its notes and listeners are gone and are set up again.
  await desktop.run(() => {
    window.notes = ['still here'];
    window.desktopApi.once('buy/return', (purchase: string) => window.notes.push(purchase));
    history.replaceState(null, '', '/accounts/coinmarket/buy/detail#/btc/0');
  });
  // The main process hears of the new route a moment later.
  await wait(500);
  await expectReturn();
  await receive(`/buy-redirect?p=${path}`);
  // An announcement serves once: the first of these two returns is taken, the second is the third
  // refusal in the log.
  await receive(`/buy-redirect?p=${path}`);
  await desktop.logged('Redirect refused: it is not expected', 3);
  await receive(`/buy-redirect?p=${path.replace('detail', '..')}`);
  await desktop.logged('Redirect refused: its path is unknown');
  // The first note would be lost if the page had been loaded again: on this route a return arrives
  // as a message, and just once.
  expect(await desktop.run(() => [window.notes, location.pathname])).toEqual([
    ['still here', 'detail/btc/normal/0/x'],
    '/accounts/coinmarket/buy/detail',
  ]);
});

test('the page shows the colours that the user chose', async () => {
  const isDark = () => desktop.run(() => matchMedia('(prefers-color-scheme: dark)').matches);
  for (const theme of ['dark', 'light']) {
    await desktop.run((name) => window.desktopApi.themeChange(name), theme);
    await wait(200);
    expect(await isDark()).toBe(theme === 'dark');
  }
});

test('a size below the minimum is corrected, and left alone when the window manager insists on it', async () => {
  const [id = ''] = display.xdotool('search', '--name', 'Vexlon Orvel').split('\n');
  // The height of 750 is above the minimum of 700, so only the width gives cause for a correction.
  const resize = (width: number) => display.xdotool('windowsize', id, `${width}`, '750');
  const hasWidth = (width: number) => display.xdotool('getwindowgeometry', id).includes(`${width}x750`);
  resize(683);
  await until('the correction', () => hasWidth(770));
  // The same size a second time, right after its correction, counts as the window manager
  // insisting. Another size, like 600 below, is corrected again.
  resize(683);
  await until('the half of the screen', () => hasWidth(683));
  // Only time can show that nothing comes.
  await wait(1500);
  expect(hasWidth(683)).toBe(true);
  resize(600);
  await until('the correction of another size', () => hasWidth(770));
});

test('keeps its size, though the window is gone when it quits', async () => {
  const [id = ''] = display.xdotool('search', '--name', 'Vexlon Orvel').split('\n');
  display.xdotool('windowsize', id, '400', '300');
  await until('the smallest size', () => display.xdotool('getwindowgeometry', id).includes('770x700'));
  display.xdotool('windowsize', id, '901', '755');
  // The size has to be noted while the window still exists, as it can't be asked for after
  // closing.
  await wait(1000);
  // The exit code stays null as long as the process runs.
  const hasEnded = ({ process }: Desktop) => process.exitCode !== null;
  await pressUntil(display, 'ctrl+w', 'the end of the program', () => hasEnded(desktop));
  const { winBounds } = JSON.parse(readFileSync(join(desktop.folder, 'config/orvel/settings.json'), 'utf8'));
  expect(winBounds).toMatchObject({ width: 901, height: 755 });
  // What the hang dialog offers to clear.
  expect(existsSync(join(desktop.folder, 'config/orvel/profile/cache'))).toBe(true);

  // The next screen has less room.
  const settings = { winBounds: { ...winBounds, height: 3000 } };
  // The same folder, but with a stored height of 3000: the width of 901 has to survive while the
  // height is cut to what the screen offers, 800 to 900 here.
  const next = await startDesktop({ display, folder: desktop.folder, settings });
  await next.run(() => 1);
  const [nextId = ''] = display.xdotool('search', '--name', 'Vexlon Orvel').split('\n');
  await until('the size', () => /901x(8\d\d|900)/.test(display.xdotool('getwindowgeometry', nextId)));
  await pressUntil(display, 'ctrl+q', 'the end of the next program', () => hasEnded(next));
  await next.stop();
});
