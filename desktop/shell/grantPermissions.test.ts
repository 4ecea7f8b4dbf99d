import { expect, test } from 'vitest';
import { grantPermissions } from './grantPermissions.ts';

const ORIGIN = 'http://localhost';

/** A browser that refuses a whole list for the first name in it that it doesn't know, as Chromium does. */
const createBrowser = (unknown: string[], failure?: string) => {
  const granted: string[][] = [];
  const send = async (_: string, { permissions }: { permissions: string[] }) => {
    const name = permissions.find((permission) => unknown.includes(permission));
    const problem = failure ?? (name && `Unknown permission type: ${name}`);
    if (problem) throw new Error(`Browser.grantPermissions: ${problem}`);
    granted.push(permissions);
  };
  return { granted, devTools: { send: send as never } };
};

test.each([
  [[]],
  [['loopbackNetwork']],
  [['localNetworkAccess', 'loopbackNetwork', 'clipboardSanitizedWrite']],
])('a browser without %j still grants the rest', async (unknown) => {
  const { granted, devTools } = createBrowser(unknown);
  await grantPermissions(devTools, ORIGIN);
  expect(granted).toHaveLength(1);
  expect(granted[0]).toHaveLength(6 - unknown.length);
  expect(granted[0]).toContain('videoCapture');
});

test('any other failure is told', async () => {
  const { devTools } = createBrowser([], 'the browser has ended');
  await expect(grantPermissions(devTools, ORIGIN)).rejects.toThrow('the browser has ended');
});
