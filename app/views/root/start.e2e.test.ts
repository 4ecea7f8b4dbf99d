import { afterEach, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

test('the application starts', async () => {
  app = await startApp();
  await app.page.getByTestId('@menu/switch-device').waitFor();
  await app.picture('start');
  await app.page.getByRole('button', { name: 'Notifications' }).click();
  await app.see('All activity');
  await app.picture('notifications');
  await app.device.control('unplug');
  await app.see('Connect your Vexlon');
  await app.picture('connect');
  expect(app.errors).toEqual([]);
});
