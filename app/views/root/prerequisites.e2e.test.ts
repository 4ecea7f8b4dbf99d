/*
 * Drives the whole application against a daemon and emulated devices, through the states that keep
 * a user from the wallet. Each test brings about one obstacle, waits for its screen, removes the
 * cause and expects the application to go on without a reload. The tests share the variable "app",
 * which each must fill before the helpers or the cleanup use it.
 */
import { afterEach, expect, test } from 'vitest';
import { DEMO, PORTS } from '../../../scripts/demo/DEMO.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';

const DAEMON = `http://127.0.0.1:${PORTS.daemon}`;

let app: StartedApp;
// The application is stopped before its errors are checked, so a failed expectation leaves nothing
// running for the next test.
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

const click = (name: string) => app.page.getByRole('button', { name }).first().click();
const seeWallet = () => app.page.getByTestId('@menu/switch-device').getByText('My wallet').waitFor();
/**
 * Waits for both the screen's test id and its text before it takes the picture, which is named
 * after the prerequisite.
 */
const seePrerequisite = async (prerequisite: Prerequisite, text: string) => {
  await app.page.getByTestId(`@prerequisite/${prerequisite}`).getByText(text).first().waitFor();
  await app.picture(prerequisite);
};

test('without daemon, without device and in the bootloader, it waits and then goes on by itself', async () => {
  app = await startApp({ devices: [{ unplugged: true }] });
  await seePrerequisite('device-disconnected', 'Connect your Vexlon');

  await app.stopDaemon();
  await seePrerequisite('transport-bridge', 'Vexlon Bridge is not running');
  await click('Vexlon Bridge is not running');
  await click('Download Vexlon Bridge');
  await app.see('Vexlon Bridge Download');
  await app.picture('bridge');
  await click('Take me back');
  // The daemon comes back while the download page has just been left, and the screen has to change
  // with no further click.
  await app.startDaemon();
  await seePrerequisite('device-disconnected', 'Connect your Vexlon');

  await app.device.control('plug', 'bootloader');
  await seePrerequisite('device-bootloader', 'bootloader');
  await app.device.control('unplug');
  await seePrerequisite('device-disconnected', 'Connect your Vexlon');
  await app.device.control('plug');
  await seeWallet();
});

test('a device that another program holds can be taken over', async () => {
  app = await startApp();
  await seeWallet();
  // The application lets go of the device first; the daemon goes on running, so that the test
  // itself can act as the other program.
  await app.quit();
  const ask = async (path: string) =>
    (await fetch(DAEMON + path, { method: 'POST', headers: { Origin: DEMO.origin } })).json();
  await expect
    .poll(async () => {
      // A session is acquired by naming the previous one, so the path and session are read anew on
      // each try. Polling repeats both calls until the answer holds a session.
      const [{ path, session }] = await ask('/enumerate');
      return ask(`/acquire/${path}/${session}`);
    })
    .toHaveProperty('session');
  await app.launch();

  await seePrerequisite('device-unacquired', 'Another session is running');
  await click('Use Vexlon here');
  await seeWallet();
});

test('a device that the system refuses to open gets the help with udev', async () => {
  app = await startApp({ devices: [{ unplugged: true }] });
  await app.see('Connect your Vexlon');
  // The daemon's real answer is replaced by the error of a refused USB access. The header is
  // needed because the page calls another origin and couldn't read the answer without it.
  await app.page.route(`${DAEMON}/acquire/**`, (route) =>
    route.fulfill({
      status: 400,
      headers: { 'Access-Control-Allow-Origin': '*' },
      json: { error: 'LIBUSB_ERROR_ACCESS' },
    }),
  );
  await app.device.control('plug');
  await seePrerequisite('device-unreadable', 'Missing udev rules');

  // The system refuses the rights too, so the way by hand unfolds.
  await click('Install rules automatically');
  await app.page.getByRole('alert').getByText('Error: ').waitFor();
  await app.page.getByRole('link', { name: 'Download' }).click();
  await expect
    .poll(app.opened)
    .toEqual([expect.stringMatching(/^https:\/\/data\.vexlon\.example\/udev\/brenik/)]);
  await app.picture('udev-by-hand');

  // From here on, acquiring reaches the daemon again. The device is plugged in anew so that the
  // application makes another attempt.
  await app.page.unrouteAll();
  await app.device.control('unplug');
  await app.see('Connect your Vexlon');
  await app.device.control('plug');
  await seeWallet();
});

test.each([
  ['firmware-missing', 'Firmware not installed', { firmware: 'none', seed: undefined, label: undefined }],
  ['device-initialize', 'Vexlon is not set up', { seed: undefined, label: undefined }],
] as const)('%s shows while another device is listed', async (prerequisite, text, options) => {
  app = await startApp({
    devices: [{ label: 'First' }, { ...options, unplugged: true }, { unplugged: true }],
  });
  const [first, unready, other] = app.devices;
  await click('Notifications');
  await click('All activity');
  await unready!.control('plug');
  await other!.control('plug');
  // All three connections must be listed before the first device goes, or the test could pass with
  // the unready device as the only one left.
  await expect.poll(() => app.page.getByText(/^Device .*connected$/).count()).toBe(3);

  // With the selected device gone, the unready one takes its place, although a usable one is
  // listed too. Once that is unplugged as well, the last device opens its wallet.
  await first!.control('unplug');
  await seePrerequisite(prerequisite, text);
  await app.page.getByRole('button', { name: 'Begin setup' }).waitFor();
  await app.page.getByRole('button', { name: 'Switch device' }).waitFor();
  await unready!.control('unplug');
  await seeWallet();
});
