/*
 * Drives the built desktop page through a whole payment, against a simulated device and a
 * simulated regtest chain. `beforeAll` starts the three and the display, and they are shared by
 * the helpers below. The helpers work on two sides: some read, fill and click in the page through
 * `desktop.run`, while `enterPin` and `confirm` also ask the device what it shows. The single test
 * strings them together, so each step starts from the state that the one before it left.
 */
import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type StartedChain, type StartedDevice, startChain, startDevice } from '@orvel/simulator';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Desktop, startDesktop, until } from '../../desktop/testing/startDesktop.ts';
import { type Display, startDisplay } from '../../desktop/testing/startDisplay.ts';

const ROOT = join(import.meta.dirname, '../..');
const PICTURES = join(ROOT, 'test-results/road');
const SEED = 'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';
/** Somebody else's. */
const RECEIVER = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';

let display: Display;
let desktop: Desktop;
let device: StartedDevice;
let chain: StartedChain;
/**
 * Numbers the pictures across the whole run, so that they sort in the order of the steps: "01 no
 * device.png" comes first.
 */
let pictures = 0;

/** The page as it was built, with the test's own script beside it. */
const readPage = () =>
  readFileSync(join(ROOT, 'desktop/dist/build/index.html'), 'utf8').replace(
    '</head>',
    '<script type="module" src="/js/driver.js"></script></head>',
  );

beforeAll(async () => {
  mkdirSync(PICTURES, { recursive: true });
  [display, device, chain] = await Promise.all([
    startDisplay(),
    startDevice({
      port: 21324,
      model: 'ilvar',
      seed: SEED,
      pin: '1234',
      passphrase: true,
      label: 'My wallet',
    }),
    startChain({ port: 19121 }),
  ]);
  // Must come before the desktop starts, since the first step expects the page to ask for a
  // device.
  await device.control('unplug');
  desktop = await startDesktop({
    display,
    args: ['--bridge-dev'],
    files: { 'index.html': readPage() },
    programs: { 'bridge/brenikd': undefined },
  });
});

afterAll(async () => {
  // The desktop goes before the display that it was given. The optional calls let this run even if
  // `beforeAll` failed halfway and left some of them unset.
  await desktop?.stop();
  await Promise.all([device?.stop(), chain?.stop()]);
  display?.stop();
});

/**
 * Runs of white space become one space, so a text is found even where the layout breaks it over
 * lines.
 */
const readText = () => desktop.run(() => document.body.innerText.replaceAll(/\s+/g, ' '));

/** Waits until the page says this, and keeps a picture of it. */
const see = async (name: string, ...texts: string[]) => {
  // Lives outside the polling so that the error can quote the last text read.
  let shown = '';
  try {
    await until(name, async () => {
      shown = await readText();
      return texts.every((text) => shown.includes(text));
    });
  } catch (error) {
    throw new Error(`${(error as Error).message}; the page says: ${shown}`);
  } finally {
    // Runs on failure too, so the last picture shows the page on which a step got stuck.
    pictures += 1;
    display.screenshot(join(PICTURES, `${String(pictures).padStart(2, '0')} ${name}.png`));
  }
};

const click = async (name: string) => {
  await until(`the button "${name}"`, () =>
    desktop.run((wanted) => {
      // Finding and clicking happen in one run inside the page, and the polling ends with the
      // first hit, so the button is clicked once. Disabled buttons count as absent, which makes
      // this wait until they can be used.
      const button = [...document.querySelectorAll('button')].find(
        ({ ariaLabel, textContent, disabled }) =>
          !disabled && (ariaLabel === wanted || textContent.startsWith(wanted)),
      );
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
      // Uses the prototype's setter because a UI library may watch the element's own `value` and
      // then ignore an input event whose text it already knows.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, value);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    },
    name,
    text,
  );

/** Clicks the places where the device shows the digits. */
const enterPin = async (pin: string) => {
  // The position in `matrix` picks the name in `places`. If the matrix begins 7, 3, 1, the digit 1
  // has index 2 and "Bottom right" is clicked.
  const matrix = await until('the digits', async () => (await device.state()).matrix);
  const places = [
    'Bottom left',
    'Bottom middle',
    'Bottom right',
    'Middle left',
    'Centre',
    'Middle right',
    'Top left',
    'Top middle',
    'Top right',
  ];
  for (const digit of pin) await click(places[matrix.indexOf(digit)]!);
  await click('Unlock');
};

/** Confirms everything that the device asks until it rests; gives what it has shown. */
const confirm = async () => {
  const screens: string[] = [];
  let state = await until('the question', async () => {
    const now = await device.state();
    return now.waits === 'press' ? now : undefined;
  });
  while (state.waits === 'press') {
    // Read before the press, which may replace the screen. Lines are joined by spaces, screens by
    // line breaks.
    screens.push(state.screen.join(' '));
    state = await device.control('press');
    // Gives the device up to ten pauses of 50 ms, about half a second, to ask again before it
    // counts as resting.
    for (let tries = 0; tries < 10 && state.waits !== 'press'; tries += 1) {
      await new Promise((resolve) => setTimeout(resolve, 50));
      state = await device.state();
    }
  }
  return screens.join('\n');
};

// The amount of 123456789 smallest units appears as 1.23456789. Sending 0.23456788 of it leaves
// 1.00000001 before the fee.
test('from the plugged-in device to the mined payment', async () => {
  await see('no device', 'Plug in your device', 'Regtest Block');
  await device.control('plug');
  await see('plugged in', 'My wallet', 'Open wallet');

  await click('Open wallet');
  await see('pin', 'Enter your PIN');
  await enterPin('4321');
  await see('wrong pin', 'That PIN was wrong');
  await enterPin('1234');
  await see('passphrase', 'Enter your passphrase');
  await fill('Passphrase', 'a wallet of my own');
  await click('Open this wallet');
  await see('accounts found', 'Native segwit', 'Taproot', 'Legacy', 'Nothing has arrived here yet');

  await click('Receive');
  await click('Show address');
  await see('receive', 'exactly this one');
  const address = await desktop.run(() => document.querySelector('output')!.textContent);
  expect((await confirm()).replaceAll(' ', '')).toContain(address);
  await see('address confirmed', 'You have confirmed this address', 'Copy address');

  await chain.control('regtest', 'pay', { address, amount: '123456789' });
  await see('paid, but not mined', '+1.23456789', 'Waiting for a block');
  await chain.control('regtest', 'mine', 1);
  await see('mined', '1.23456789 REGTEST');

  await click('Send');
  await fill('To', RECEIVER);
  await fill('Amount', '0.23456788');
  await see('payment', 'Fee 0.0000');
  await click('Check on device and send');
  await see('confirm on the device', 'Continue on device');
  const shown = await confirm();
  expect(shown).toContain('0.23456788');
  await see('sent', 'Your payment is on its way');
  await chain.control('regtest', 'mine', 1);
  await click('Done');
  await see('sent and mined', 'Sent');
});
