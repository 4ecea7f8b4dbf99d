/*
 * Runs the Dropbox and Google providers against simulated services, from the sign-in to reading
 * and writing files. One world serves all tests here, and each sign-in builds its own drives on
 * it. signIn goes through the whole flow, while startSignIn stops at the opened window so that a
 * test can give the answer itself. Faults and controls set on the services then show how a
 * provider copes with refusals, broken answers and late lists.
 */
import { type StartedWorld, startWorld } from '@orvel/simulator';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { createDrives } from '../../testing/createDrives.ts';

let world: StartedWorld;
beforeAll(async () => {
  world = await startWorld({ scene: 'empty', port: 0, servicesPort: 0 });
});
afterAll(() => world.stop());

/**
 * toEqual treats an undefined payload like a missing one, so a result without the key matches too.
 */
const done = { success: true, payload: undefined };
/** Files of one byte each. */
const files = (...bytes: number[]) => ({ success: true, payload: bytes.map((byte) => Uint8Array.of(byte)) });

const signIn = async (type: 'dropbox' | 'google') => {
  const drives = createDrives(world.services);
  const provider = drives.createProvider(type);
  expect(await provider.connect(new AbortController().signal)).toEqual(done);
  return { ...drives, provider };
};

describe.each([
  ['dropbox', '/2/files/download', '/2/files/upload'],
  ['google', '/drive/v3/files', '/upload/'],
] as const)('%s', (type, readPath, writePath) => {
  // openWindow is replaced, so nobody follows the address and the test plays the drive's part. The
  // result is handed back pending: awaiting it before an answer or an abort would hang.
  const startSignIn = async () => {
    const drives = createDrives(world.services);
    const open = vi.spyOn(drives.host, 'openWindow').mockReturnValue(null);
    const picker = new AbortController();
    const result = drives.createProvider(type).connect(picker.signal);
    // The window opens only after the receiver's address and the library are there, so its address
    // has to be waited for.
    const url = await vi.waitUntil(() => open.mock.calls[0]?.[0], 15_000);
    const answer = (search: string) => drives.events.emit('oauth/response', { search });
    return { ...drives, picker, result, url, answer, state: new URL(url).searchParams.get('state') };
  };

  test('an answer with another state is ignored, and the sign-in goes on', async () => {
    const { answer, allow, url, result, events } = await startSignIn();
    const onFocus = vi.fn();
    events.on('focus', onFocus);
    // One state is wrong and two are absent. Even the error must be passed over, as the state is
    // compared before anything else in the answer is looked at.
    for (const search of ['?code=theirs&state=guess', '?code=theirs', '?error=access_denied']) answer(search);
    expect(onFocus).not.toHaveBeenCalled();
    await allow(url);
    expect(await result).toEqual(done);
    expect(onFocus).toHaveBeenCalledOnce();
  });

  // With the right state, the rest of the answer decides. In the second row only the first equals
  // sign parts name from value and a plus is a space, so the description reads "Bad scope=x". The
  // last row has neither an error nor a code.
  test.each([
    ['error=access_denied', 'window closed'],
    ['error=invalid_scope&error_description=Bad+scope=x', 'invalid_scope: Bad scope=x'],
    ['error=server_error', 'server_error'],
    ['access_token=abc', 'Unexpected response form data provider'],
  ])('the answer %s ends the sign-in', async (query, error) => {
    const { answer, state, result } = await startSignIn();
    answer(`?${query}&state=${state}`);
    expect(await result).toEqual({ success: false, code: 'AUTH_ERROR', error });
  });

  test('closing the picker ends the wait', async () => {
    const { picker, result, events } = await startSignIn();
    picker.abort();
    expect(await result).toMatchObject({ error: 'window closed' });
    // The wait has to take its listener along, or each abandoned sign-in would leave one behind.
    expect(events.listenerCount('oauth/response')).toBe(0);
  });

  test('an expired access token is renewed', async () => {
    const { provider } = await signIn(type);
    await world.services.control(type, 'expireAccess');
    expect(await provider.setFileContent('renewed', Uint8Array.of(255))).toEqual(done);
    expect(await provider.getFileContents('renewed')).toEqual(files(255));
  });

  test('a failure never reads as "no file", nor a stranger’s page as "saved"', async () => {
    const { provider } = await signIn(type);
    // An empty list is how a missing file reads, as the check after the loop shows. A bare 404
    // must therefore come out as a failure, or a caller would take the file for absent.
    for (const status of [404, 409, 429, 503]) {
      await world.services.fault({ path: readPath, fault: 'bareError', status, times: 2 });
      expect(await provider.getFileContents('none')).toMatchObject({ success: false });
      await world.services.heal();
    }
    expect(await provider.getFileContents('none')).toEqual(files());
    await world.services.fault({ path: writePath, fault: 'junk' });
    expect(await provider.setFileContent('none', Uint8Array.of(1))).toMatchObject({ success: false });
  });
});

test('a sign-in is only called expired when the drive says so', async () => {
  const { provider } = await signIn('google');
  // Each read starts with an expired access token and so needs a renewal, which is where the
  // faults below are met.
  const read = async () => {
    await world.services.control('google', 'expireAccess');
    return provider.getFileContents('none');
  };
  // A 401 alone doesn't mean an expired sign-in: without the code invalid_grant the message says
  // "refused" and quotes the drive's description.
  await world.services.fault({ path: '/token', fault: 'error', status: 401 });
  expect(await read()).toMatchObject({
    error: 'Google Drive refused the sign-in: The server has a fault.',
  });
  await world.services.control('google', 'forgetTokens');
  expect(await read()).toMatchObject({ error: expect.stringContaining('has expired') });
});

test('Dropbox finds a file in the old folder, unless the root has one', async () => {
  const { provider, put } = await signIn('dropbox');
  // The content is given in hex, so '01' is the single byte 1.
  await put('dropbox', 'apps/brenik/old.mtdt', '01');
  expect(await provider.getFileContents('old')).toEqual(files(1));
  await provider.setFileContent('old', Uint8Array.of(2));
  expect(await provider.getFileContents('old')).toEqual(files(2));
});

test('Google: a file that is listed late gets no twin, and two are read and written together', async () => {
  const [here, there] = [await signIn('google'), await signIn('google')];
  const save = async ({ provider }: typeof here, byte: number) => {
    await provider.getFileContents('twin');
    expect(await provider.setFileContent('twin', Uint8Array.of(byte))).toEqual(done);
    return provider.getFileContents('twin');
  };
  await world.services.control('google', 'listLate', true);
  // While lists are late, the second provider doesn't see the first one's file and makes another
  // with 2. The 3 then replaces the first one's own 1, so two files are left, not three, and they
  // hold 2 and 3 once listed.
  expect(await save(here, 1)).toEqual(files(1));
  expect(await save(there, 2)).toEqual(files(2));
  expect(await save(here, 3)).toEqual(files(3));
  await world.services.control('google', 'listLate', false);
  for (const { provider } of [here, there])
    expect(await provider.getFileContents('twin')).toEqual(files(2, 3));
  // One write reaches both twins, so 4 comes back twice, whichever provider reads.
  expect(await save(there, 4)).toEqual(files(4, 4));
  expect(await here.provider.getFileContents('twin')).toEqual(files(4, 4));
});

test('Google finds a file on a later page of the list, and one that was made anew', async () => {
  const { provider, put } = await signIn('google');
  // Twelve files, 10.mtdt to 21.mtdt, each holding its own name read as hex: 21.mtdt holds 0x21,
  // which is 33.
  for (let index = 10; index < 22; index++) await put('google', `${index}.mtdt`, `${index}`);
  expect(await provider.getFileContents('21')).toEqual(files(0x21));
  // The provider has just read a file of this name, and must now give the new byte rather than the
  // one it found before.
  await put('google', '21.mtdt', 'ff');
  expect(await provider.getFileContents('21')).toEqual(files(0xff));
});
