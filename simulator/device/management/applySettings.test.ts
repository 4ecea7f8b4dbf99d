/*
 * Sends each model pictures and labels that it must refuse, then a good pair, and reads the kept
 * picture back through the control port.
 */
import { createHash } from 'node:crypto';
import { deflateRawSync } from 'node:zlib';
import { expect, onTestFinished, test } from 'vitest';
import { startHost, words } from '../testHost.ts';

/** Its rows repeat after 2,304 bytes, further back than the device's window reaches. */
const pixels = Buffer.alloc(144 * 144 * 2, createHash('shake256', { outputLength: 2304 }).digest());

/**
 * Builds a 12-byte head, with the sides at 4 and 6 and the compressed length at 8, before the
 * deflated pixels. Ten window bits reach back 1,024 bytes, fifteen reach 32,768 and so find the
 * repeated rows.
 */
const colour = (windowBits: number, side = 144, data = pixels) => {
  const compressed = deflateRawSync(data, { windowBits });
  const head = Buffer.from(`QVHC${'\0'.repeat(8)}`);
  head.writeUInt16LE(side, 4);
  head.writeUInt16LE(side, 6);
  head.writeUInt32LE(compressed.length, 8);
  return Buffer.concat([head, compressed]);
};

test.each([
  { model: 'ilvar', good: Buffer.alloc(1024, 7), bad: [Buffer.alloc(1023), colour(10)] },
  {
    model: 'sorn',
    good: colour(10),
    bad: [Buffer.alloc(1024), colour(15), colour(10, 128), colour(10, 144, pixels.subarray(2))],
  },
] as const)(
  '$model keeps only a picture that it can draw and a label that fits',
  async ({ model, good, bad }) => {
    const host = await startHost({ model, seed: words });
    onTestFinished(host.stop);
    // The letter takes two bytes in UTF-8: 17 of them make 34 and are refused, while 16 make 32
    // and just fit.
    for (const settings of [...bad.map((homescreen) => ({ homescreen })), { label: 'ž'.repeat(17) }]) {
      expect((await host.call('ApplySettings', settings)).message.code).toBe('Failure_DataError');
    }
    const settings = { homescreen: good, label: 'ž'.repeat(16) };
    expect((await host.run('ApplySettings', settings, { press: true }, { press: true })).type).toBe(
      'Success',
    );
    expect(await host.device.homescreen()).toBe(good.toString('hex'));
  },
);
