/*
 * Drives the built desktop program against a simulated device and a simulated chain, from plugging
 * in to a mined payment, and then through failures. Helpers act on the page through desktop.run
 * and on the device through device.control, and wait with until instead of assuming that a step is
 * done. The tests share one desktop, device and chain and must run in order: each starts with the
 * wallet, balance and pending payments that the one before has left. Every call of see also leaves
 * a numbered picture.
 */
import { mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type StartedChain, type StartedDevice, startChain, startDevice } from '@orvel/simulator';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Desktop, startDesktop, until } from '../../desktop/testing/startDesktop.ts';
import { type Display, startDisplay } from '../../desktop/testing/startDisplay.ts';

const ROOT = join(import.meta.dirname, '../..');
const PICTURES = join(ROOT, 'test-results/start');
const PIN = '1234';
const PASSPHRASE = 'a wallet of my own';
const SEED = 'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';
/** Somebody else's. */
const RECEIVER = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';

let display: Display;
let desktop: Desktop;
let device: StartedDevice;
let chain: StartedChain;
let pictures = 0;

/** The page as it was built, with the test's own script beside it. */
const readPage = () =>
  readFileSync(join(ROOT, 'desktop/dist/build/index.html'), 'utf8').replace(
    '</head>',
    '<script type="module" src="/js/driver.js"></script></head>',
  );

beforeAll(async () => {
  mkdirSync(PICTURES, { recursive: true });
  // These three don't depend on each other, but the desktop needs the display and so starts after
  // them.
  [display, device, chain] = await Promise.all([
    startDisplay('1280x860'),
    startDevice({
      port: 21324,
      model: 'ilvar',
      seed: SEED,
      pin: PIN,
      passphrase: true,
      label: 'My wallet',
    }),
    startChain({ port: 19121 }),
  ]);
  // The first test begins with no device plugged in.
  await device.control('unplug');
  desktop = await startDesktop({
    display,
    args: ['--bridge-dev'],
    settings: { winBounds: { width: 1280, height: 860, x: 0, y: 0 } },
    files: { 'index.html': readPage() },
    programs: { 'bridge/brenikd': undefined },
  });
});

afterAll(async () => {
  // The question marks matter when beforeAll fails halfway and some of these were never started.
  // The display goes last, as the desktop is drawn on it.
  await desktop?.stop();
  await Promise.all([device?.stop(), chain?.stop()]);
  display?.stop();
});

// biome-ignore lint/performance/useDomNodeTextContent: as it is read, with spaces between the blocks
const readText = () => desktop.run(() => document.body.innerText.replaceAll(/\s+/g, ' '));

/** What has just changed is on the screen two frames later. */
const painted = () =>
  new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve(true))));

/** Waits until the page says this, and keeps a picture of it. */
const see = async (name: string, ...texts: string[]) => {
  // Lives outside the try so that the error can quote the last text that was read.
  let shown = '';
  try {
    await until(name, async () => {
      shown = await readText();
      return texts.every((text) => shown.includes(text));
    });
  } catch (error) {
    throw new Error(`${(error as Error).message}; the page says: ${shown}`);
  } finally {
    // The picture is taken after a failure too. If the page no longer answers, that is swallowed
    // here, so as not to hide the error that led to it.
    await desktop.run(painted).catch(() => {});
    await wait(250);
    // Padded numbers keep the pictures in the order of the run, as in “01 no device.png”.
    pictures += 1;
    display.screenshot(join(PICTURES, `${String(pictures).padStart(2, '0')} ${name}.png`));
  }
};

const click = async (name: string) => {
  // Tries again until an enabled button fits, then clicks it once. The name is passed as an
  // argument because the function runs inside the page and can't see variables of the test.
  await until(`the button "${name}"`, () =>
    desktop.run((wanted) => {
      const button = [...document.querySelectorAll('button')].find(
        ({ ariaLabel, textContent, disabled }) =>
          !disabled && (ariaLabel === wanted || textContent.startsWith(wanted)),
      );
      // A click that finds no button does nothing, and the result tells until to go on waiting.
      button?.click();
      return button !== undefined;
    }, name),
  );
};

const fill = (name: string, text: string) =>
  desktop.run(
    (wanted, value) => {
      const field = [...document.querySelectorAll('input')].find(
        ({ ariaLabel, labels }) => ariaLabel === wanted || labels?.[0]?.textContent === wanted,
      )!;
      // React keeps track of values set through the field itself and would take the event below
      // for no change. The prototype's own setter goes round that, so onChange is called.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, value);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    },
    name,
    text,
  );

/** Clicks the places where the device shows the digits. */
const enterPin = async (pin: string) => {
  const matrix = await until('the digits', async () => (await device.state()).matrix);
  // The matrix starts at the bottom left and goes up row by row. If the digit 1 is at index 5, it
  // is clicked at places[5], “Middle right”.
  const places = ['Bottom', 'Middle', 'Top'].flatMap((row) => [
    `${row} left`,
    `${row} centre`,
    `${row} right`,
  ]);
  // The clicks go one after the other, since the order of the places is the order of the PIN.
  for (const digit of pin) await click(places[matrix.indexOf(digit)]!);
  await click('Unlock');
};

/** Confirms everything that the device asks until the page says this; gives what the device has shown. */
const confirmUntil = async (text: string) => {
  const screens: string[] = [];
  await until(text, async () => {
    const { waits, screen } = await device.state();
    // At least one screen must have been confirmed first; otherwise a text still on the page from
    // an earlier step would end this at once. After a press nothing is returned, so until comes
    // round again for the next screen.
    if (waits !== 'press') return screens.length > 0 && (await readText()).includes(text);
    screens.push(screen.join(' '));
    await device.control('press');
  });
  return screens.join('\n');
};

const enterPassphrase = async (passphrase = PASSPHRASE) => {
  // The field must be there before fill, which doesn't wait. The button has this label only when
  // the passphrase isn't empty.
  await see('passphrase', 'Your passphrase');
  await fill('Passphrase', passphrase);
  await click('Open this wallet');
};

const pay = async (amount: string, receiver = RECEIVER) => {
  await fill('To', receiver);
  await fill('Amount', amount);
  await click('Check on device and send');
};

/** The daemon that this desktop program has started. */
const findDaemon = () =>
  readdirSync('/proc').find((id) => {
    try {
      return readFileSync(`/proc/${id}/cmdline`, 'utf8').includes(
        `${desktop.folder}/build/static/bin/bridge`,
      );
    } catch {
      return false;
    }
  });

test('from the plugged-in device to the mined payment', async () => {
  await see('no device', 'Plug in your device', 'Regtest Block');
  await device.control('plug');
  await see('plugged in', 'My wallet', 'Open wallet');

  await click('Open wallet');
  await see('PIN', 'Your PIN');
  // Wrong on purpose, to see the question come back as a repeat.
  await enterPin('4321');
  await see('wrong PIN', 'That PIN was wrong');
  await enterPin(PIN);
  await enterPassphrase();
  await see('accounts found', 'Native segwit', 'Taproot', 'Legacy', 'Nothing has arrived here yet');

  await click('Show a fresh address');
  await see('address on the device', 'exactly this one', 'Continue on device');
  const address = await desktop.run(() => document.querySelector('output')!.textContent);
  // The device breaks the address up over its screen, so spaces are removed before comparing.
  expect((await confirmUntil('You have confirmed')).replaceAll(' ', '')).toContain(address);
  await see('address confirmed', 'You have confirmed this address');

  // In the smallest units: 123456789 are 1.23456789 coins.
  await chain.control('regtest', 'pay', { address, amount: '123456789' });
  await see('paid, not mined', '1.23456789 REGTEST', 'Waiting for a block');
  await chain.control('regtest', 'mine', 1);
  await see('mined', 'In block 101', '+1.23456789');

  await pay('0.23456788');
  await see('payment on the device', 'Continue on device');
  const shown = await confirmUntil('You have sent');
  expect(shown).toContain('0.23456788');
  expect(shown.replaceAll(' ', '')).toContain(RECEIVER);
  await see('sent', 'You have sent 0.23456788 REGTEST');
  const fee = /for a fee of (0\.\d+)/.exec(await readText())![1]!;
  // The fee on the page has to be the one that the device showed before signing.
  expect(shown).toContain(fee);
  await chain.control('regtest', 'mine', 1);
  // The page drops trailing zeros, so a fee of 0.0000014 must be padded back to 00000140, that is
  // 140 units. With that fee, 123456789 - 23456788 - 140 leaves 99999861, shown as 0.99999861.
  const rest = 123456789n - 23456788n - BigInt(fee.slice(2).padEnd(8, '0'));
  await see('new balance', 'Block 102', `0.${String(rest).replace(/0+$/, '')} REGTEST`);
  expect((await chain.state('regtest')).pending).toEqual([]);
});

test('a payment that was interrupted, locked out or refused can be sent after all', async () => {
  await pay('0.1');
  // Unplugging only counts as an interruption once the device is waiting for an answer.
  await until('the question', async () => (await device.state()).waits);
  await device.control('unplug');
  await see('unplugged', 'Nothing was sent. The device was unplugged.', 'Your device isn’t plugged in');
  await device.control('plug');

  await click('Check on device and send');
  // The device lost its power when it was unplugged, so it asks for the PIN again.
  await enterPin(PIN);
  await enterPassphrase('another wallet');
  await see('wrong passphrase', 'Nothing was sent. This passphrase or device opens another wallet.');
  // The form has kept the receiver and the amount, so the button alone is enough to try again.
  await click('Check on device and send');
  await enterPassphrase();
  await until('the question', async () => (await device.state()).waits);
  await device.control('refuse');
  await see('refused', 'Nothing was sent. You refused this on the device.');
  await click('Check on device and send');
  await confirmUntil('You have sent');
  await see('sent after all', 'You have sent 0.1 REGTEST');
  // One payment in spite of four attempts: the three that failed have sent nothing.
  expect((await chain.state('regtest')).pending).toHaveLength(1);
  expect(await desktop.run(() => document.querySelector('[type=submit]')!.matches(':disabled'))).toBe(true);
});

test('a payment that cannot be made says why', async () => {
  await pay('0.1', 'bcrt1qnot-an-address');
  await see('wrong address', 'Nothing was sent. This is no Regtest address');
  // More than the account can hold by now, since it received 1.23456789 and has paid some of it
  // out.
  await pay('2');
  await see('too much', 'Nothing was sent. This account doesn’t hold enough');
  // Still the one payment from the test before; neither attempt here has added another.
  expect((await chain.state('regtest')).pending).toHaveLength(1);
});

test('a daemon that dies is missed, and its devices come back', async () => {
  // If no daemon is found, Number gives NaN and kill throws, so the test can't pass by accident.
  process.kill(Number(findDaemon()));
  await see('no daemon', 'The connection to your device was lost');
  await until('the device', async () => !(await readText()).includes('connection to your device'), 30_000);
  await click('Show a fresh address');
  // The device has kept its power, and so the PIN isn't asked again.
  await enterPassphrase();
  await confirmUntil('You have confirmed');
  await see('daemon back', 'You have confirmed this address');
});

test('a chain server that stops is missed, and the page goes on when it is back', async () => {
  // Read before the chain stops, to pay the same address on the new chain later.
  const address = await desktop.run(() => document.querySelector('output')!.textContent);
  await chain.stop();
  await see('no server', 'The chain server can’t be reached');
  chain = await startChain({ port: 19121 });
  // The new chain starts over at block 100 and knows no payments, so the balance drops to 0.
  // Nothing is clicked in between: the page has to reconnect on its own.
  await see('server back', 'Regtest Block 100', 'Native segwit 0 REGTEST');
  await chain.control('regtest', 'pay', { address, amount: '1' });
  await see('paid on the new chain', '0.00000001 REGTEST');
  expect(await readText()).not.toContain('can’t be reached');
});

test('a wallet that was closed is opened by its passphrase alone', async () => {
  await click('Close wallet');
  await click('Open wallet');
  // A different passphrase is accepted here because the new wallet isn't tied to the state of the
  // closed one. No PIN is entered, as the device is still unlocked.
  await enterPassphrase('another wallet');
  await see('another wallet', 'Nothing has arrived here yet');
});

test('the content policy has refused nothing but what this test tries', async () => {
  const refused = await desktop.run(
    () =>
      new Promise((resolve) => {
        const script = Object.assign(document.createElement('script'), {
          textContent: 'window.isBad = true',
        });
        // An inline script that the policy has to refuse. It proves that violations are reported
        // at all; without it, an empty list could also mean that the observer doesn't work.
        document.body.append(script);
        const observer = new ReportingObserver(
          (reports) =>
            resolve(
              reports.map(
                ({ body }) => (body as unknown as { effectiveDirective: string }).effectiveDirective,
              ),
            ),
          { types: ['csp-violation'], buffered: true },
        );
        observer.observe();
      }),
  );
  // With buffered set, the observer also gets violations from before it existed. A single entry
  // therefore means that the page itself has caused none since it was loaded.
  expect(refused).toEqual(['script-src-elem']);
});
