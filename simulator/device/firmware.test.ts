/*
 * Takes simulated devices through firmware updates, by the host's calls and the control port. The
 * tests follow an image from the bootloader to the restart, check what survives it, and cover an
 * older bootloader as well as the confirmation of a fingerprint.
 */
import { createHash } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { startDevice } from './startDevice.ts';
import { connectHost, startHost, waitFor, words } from './testHost.ts';

/**
 * The version follows the magic directly and the rest is filled with ones: `image('QVXF', [1, 10,
 * 4], 1000)` has four letters, the bytes 1, 10, 4 and 993 ones.
 */
const image = (magic: string, version: number[], size: number) => {
  const bytes = Buffer.alloc(size, 1);
  bytes.write(magic);
  bytes.set(version, magic.length);
  return bytes;
};

test('installs an image of 2 MB, restarts with it and keeps its wallet', async () => {
  // The folder outlives the first device process, so the second one at the end can start from it.
  const state = mkdtempSync(join(tmpdir(), 'device-'));
  onTestFinished(() => rmSync(state, { recursive: true }));
  const host = await startHost({
    model: 'ilvar',
    firmware: '1.10.0',
    seed: words,
    pin: '12',
    label: 'Kept',
    state,
  });
  onTestFinished(host.stop);
  const { device_id } = (await host.call('Initialize')).message;

  expect((await host.run('RebootToBootloader', {}, { press: true })).type).toBe('Success');
  expect((await host.call('Initialize')).message).toMatchObject({
    bootloader_mode: true,
    firmware_present: true,
    major_version: 1,
  });
  expect((await host.run('FirmwareErase', { length: 2_000_000 }, { press: true })).type).toBe('Success');
  expect((await host.call('FirmwareUpload', { payload: image('QVXV', [2, 4, 3], 1000) })).message.code).toBe(
    'Failure_FirmwareError',
  );
  expect((await host.call('FirmwareUpload', { payload: image('QVXF', [1, 10, 1], 1000) })).type).toBe(
    'Success',
  );
  // A second round after an accepted 1.10.1: the patch version 4 expected below shows that the
  // later image is the one that counts.
  expect((await host.call('FirmwareErase')).type).toBe('Success');
  expect((await host.call('FirmwareUpload', { payload: image('QVXF', [1, 10, 4], 2_000_000) })).type).toBe(
    'Success',
  );
  expect((await host.call('FirmwareRequest')).type).toBe('FirmwareRequest');

  // The restart takes the device off the list and the host's session with it, hence the new
  // `acquire` before the next call.
  await waitFor(async () => (await host.list()).length === 0);
  await host.acquire();
  const kept = {
    major_version: 1,
    minor_version: 10,
    patch_version: 4,
    device_id,
    label: 'Kept',
    unlocked: false,
  };
  expect((await host.call('Initialize')).message).toMatchObject(kept);

  await host.device.stop();
  // Neither seed, label nor firmware is given this time, so what is expected below has to come
  // from the state folder.
  const again = await connectHost(await startDevice({ state, port: host.device.port }), host.daemon);
  onTestFinished(again.device.stop);
  expect((await again.call('Initialize')).message).toMatchObject(kept);
});

test('an old bootloader takes the old header, waits for the cable, and gives way to the one that the firmware brings', async () => {
  const host = await startHost({ model: 'ilvar', firmware: '1.7.1', seed: words });
  onTestFinished(host.stop);
  const replug = async (mode?: string) => {
    await host.device.control('unplug');
    // Plugging in before the list is empty could let `acquire` meet the old entry.
    await waitFor(async () => (await host.list()).length === 0);
    await host.device.control('plug', mode);
    await host.acquire();
    return (await host.call('Initialize')).message;
  };
  // The image proper begins after 256 bytes of old header, which makes 1,256 bytes in all.
  const payload = Buffer.concat([image('QVXR', [], 256), image('QVXF', [1, 10, 4], 1000)]);

  expect(await replug('bootloader')).toMatchObject({ bootloader_mode: true, minor_version: 6 });
  await host.run('FirmwareErase', {}, { press: true });
  expect((await host.call('FirmwareUpload', { payload })).type).toBe('Success');
  await host.call('FirmwareRequest');
  expect((await host.device.state()).screen).toContain('Unplug the device now.');
  // Until the cable is pulled, the old bootloader keeps answering with minor version 6.
  expect((await host.call('Initialize')).message).toMatchObject({ bootloader_mode: true, minor_version: 6 });

  expect(await replug()).toMatchObject({ minor_version: 10, patch_version: 4, initialized: true });
  expect(await replug('bootloader')).toMatchObject({ minor_version: 10, patch_version: 0 });
  // The bootloader is now 1.10.0, and it refuses the very payload that the old one took.
  expect((await host.call('FirmwareUpload', { payload })).message.code).toBe('Failure_FirmwareError');
});

test('an image counts only once it is through and its fingerprint is confirmed', async () => {
  const host = await startHost({ firmware: 'none', fingerprint: true, uploadTime: 100 });
  onTestFinished(host.stop);
  const payload = image('QVXV', [2, 4, 3], 1000);
  const isPresent = async () => (await host.call('Initialize')).message.firmware_present;

  expect((await host.call('FirmwareUpload', { payload })).message.code).toBe('ButtonRequest_FirmwareCheck');
  // The first line of the screen is left out; the others joined give the SHA-256 of the whole
  // payload in hex.
  expect((await host.device.state()).screen.slice(1).join('')).toBe(
    createHash('sha256').update(payload).digest('hex'),
  );
  // A refusal must leave the device without firmware, although the upload itself went through.
  expect((await host.run('FirmwareUpload', { payload }, { refuse: true })).type).toBe('Failure');
  expect(await isPresent()).toBe(false);
  await host.run('FirmwareUpload', { payload }, { press: true });
  expect(await isPresent()).toBe(true);
});
