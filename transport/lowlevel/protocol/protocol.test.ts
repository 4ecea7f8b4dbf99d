/*
 * Checks the wire format in both directions: the daemon's frame of 2 type bytes, 4 length bytes
 * and a payload, and the USB frame that puts two bytes of 35 before it and travels in chunks of at
 * most 63 bytes. Fixed frames pin the layout and the errors. Seeded random frames are then damaged
 * and read by this code and by another protobuf library: whatever this code accepts must match,
 * while a refusal is only counted. The USB run takes the daemon's reader as its measure, so it
 * builds on that comparison.
 */
import { isDeepStrictEqual } from 'node:util';
import { describe, expect, test } from 'vitest';
import type { MessageObject } from '../../MessageObject.ts';
import { fromPeer, messageNames, peer, randomMessage, root } from '../../testing/peer.ts';
import { createRandom, type Random } from '../../testing/random.ts';
import * as protocol from './index.ts';

const toHex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

/** Gives the chunks one after the other, each filled up as it comes out of a USB report. */
const receiverOf = (chunks: Uint8Array[]) => {
  // The bytes after a short chunk stay zero, so the reader has to cut at the announced length.
  const reports = chunks.map((chunk) => {
    const report = new Uint8Array(protocol.BUFFER_SIZE);
    report.set(chunk);
    return report;
  });
  // After the last report this gives undefined, which receiveAndParse turns into "Received no
  // data."
  return async () => reports.shift();
};

const sendOverUsb = async (name: string, data: MessageObject) => {
  const chunks: Uint8Array[] = [];
  await protocol.buildAndSend(root, async (chunk) => void chunks.push(chunk), name, data);
  return chunks;
};

test('the frame of the daemon', () => {
  expect(toHex(protocol.buildOne(root, 'ButtonAck', {}))).toBe('001b00000000');
  // 0016 is type 22 and 00000005 the payload's length. 0a 03 opens field 1 with 3 bytes, and
  // inside it 42 01 ab is field 8 with the single byte ab.
  expect(toHex(protocol.buildOne(root, 'TxAckPrevExtraData', { tx: { extra_data_chunk: 'ab' } }))).toBe(
    '0016' + '00000005' + '0a034201ab',
  );
  expect(protocol.receiveOne(root, '000200000004' + '0A026F6B')).toEqual({
    type: 'Success',
    message: { message: 'ok' },
  });
  expect(() => protocol.buildOne(root, 'HDNodeType', {})).toThrow(
    'HDNodeType is only a part of other messages.',
  );
});

// The first row holds a complete field, 08 04, so only the comparison with the announced length of
// 5 can notice that something is gone.
test.each([
  ['cut between two fields', '0003' + '00000005' + '0804', '2 bytes in place of the 5'],
  ['longer than it says', '0002' + '00000000' + '0a00', '2 bytes in place of the 0'],
  ['cut in its header', '0002', 'shorter than its header'],
  ['of an unknown type', 'ffff00000000', 'no such message type: 65535'],
  ['with half a byte', '000200000000a', 'hex'],
  ['with other characters', '00020000000z', 'hex'],
])('a reply %s is an error', (_, text, message) => {
  expect(() => protocol.receiveOne(root, text)).toThrow(message);
});

// The USB header takes 8 bytes: 55 + 8 = 63 just fills one chunk, 56 + 8 = 64 spills one byte into
// a second, and 100 + 8 = 108 gives 63 + 45.
test.each([
  [0, [8]],
  [55, [63]],
  [56, [63, 1]],
  [100, [63, 45]],
])('a payload of %i bytes goes over USB in chunks of %o', (length, sizes) => {
  const payload = createRandom(length).bytes(length);
  const chunks = protocol.encode(payload, { addBrenikHeaders: true, chunked: true, messageType: 7 });
  expect(chunks.map((chunk) => chunk.length)).toEqual(sizes);
  const frame = Buffer.concat(chunks);
  // The chunks join to exactly header and payload, so `encode` adds no padding to the last one.
  expect(toHex(frame)).toBe(`23230007${length.toString(16).padStart(8, '0')}${toHex(payload)}`);
});

describe('over USB', () => {
  test.each([0, 43, 44, 300])('an entropy of %i bytes comes as it went', async (length) => {
    const message = { entropy: toHex(createRandom(length).bytes(length)) };
    const chunks = await sendOverUsb('EntropyAck', message);
    expect(await protocol.receiveAndParse(root, receiverOf(chunks))).toEqual({ type: 'EntropyAck', message });
  });

  test('what ends early or begins otherwise is an error', async () => {
    // 100 bytes of entropy don't fit in one chunk, so the reader asks for a second one and gets
    // undefined.
    const [first] = await sendOverUsb('EntropyAck', { entropy: 'ab'.repeat(100) });
    await expect(protocol.receiveAndParse(root, receiverOf([first!]))).rejects.toThrow('Received no data.');
    // The two 35s are here, but one byte too late.
    await expect(protocol.receiveAndParse(root, receiverOf([Uint8Array.of(63, 35, 35)]))).rejects.toThrow(
      "Didn't receive expected header signature.",
    );
  });

  test('a sender that fails ends the message', async () => {
    const sent: number[] = [];
    const sender = async (chunk: Uint8Array) => {
      // `push` returns the new count, so the second chunk is noted first and then fails.
      if (sent.push(chunk.length) === 2) throw new Error('unplugged');
    };
    await expect(
      protocol.buildAndSend(root, sender, 'EntropyAck', { entropy: 'ab'.repeat(200) }),
    ).rejects.toThrow('unplugged');
    // 200 bytes need more than two chunks, so the missing third size shows that sending stopped at
    // the failure.
    expect(sent).toEqual([63, 63]);
  });
});

describe('damaged frames', () => {
  // Types without an entry in MessageType occur only inside others, and buildOne would throw for
  // them.
  const names = messageNames.filter(
    (name) => peer.lookupEnum('MessageType').values[`MessageType_${name}`] !== undefined,
  );

  const damage = (frame: Buffer, random: Random): Buffer => {
    // The position may also be the very end, where the replaced byte becomes an appended one.
    const at = random.below(frame.length + 1);
    const [before, after] = [frame.subarray(0, at), frame.subarray(at)];
    // Functions are picked, not results, so only the chosen damage draws random numbers. The last
    // one repeats the payload so far, without its 6 header bytes, which gives fields that occur
    // twice.
    return random.pick([
      () => before,
      () => Buffer.concat([before, random.bytes(1), after.subarray(1)]),
      () => Buffer.concat([before, random.bytes(random.below(9)), after]),
      () => Buffer.concat([before, after.subarray(random.below(9))]),
      () => Buffer.concat([before, before.subarray(6), after]),
    ])();
  };

  const createFrame = (random: Random) => {
    const name = random.pick(names);
    // Starting at depth 2 allows optional messages in the outermost one but not below it, which
    // keeps the frames short.
    const sound = Buffer.from(protocol.buildOne(root, name, randomMessage(peer.lookupType(name), random, 2)));
    let frame: Buffer = random.chance(0.1) ? Buffer.from(random.bytes(random.below(80))) : sound;
    // `i` starts at 0, 1 or 2 and runs down to 0, so each frame is damaged one to three times.
    for (let i = random.below(3); i >= 0; i--) frame = damage(frame, random);
    // Else most would fail by their length alone.
    if (frame.length >= 6 && random.chance(0.9)) {
      // The type is restored and the length made true, so the damage that is left lies in the
      // payload.
      sound.copy(frame, 0, 0, 2);
      frame.writeUInt32BE(frame.length - 6, 2);
    }
    return frame;
  };

  /** What another library reads; undefined when it refuses the frame. */
  const readByPeer = (frame: Buffer) => {
    try {
      // A frame of fewer than 6 bytes makes this read throw, and an unknown type fails at `slice`
      // below; both end in the catch as a refusal.
      if (frame.readUInt32BE(2) !== frame.length - 6) return;
      const name = peer
        .lookupEnum('MessageType')
        .valuesById[frame.readUInt16BE(0)]!.slice('MessageType_'.length);
      const type = peer.lookupType(name);
      return { type: name, message: fromPeer(type, type.decode(frame.subarray(6))) };
    } catch {
      return;
    }
  };

  const read = (frame: Buffer) => {
    try {
      return protocol.receiveOne(root, toHex(frame));
    } catch (error) {
      // A refusal has to explain itself: an error with an empty message fails the test.
      expect((error as Error).message).not.toBe('');
      return;
    }
  };

  test('are read as another library reads them, or refused', () => {
    const random = createRandom(3);
    const counts = { read: 0, refused: 0, refusedAlone: 0 };
    for (let i = 0; i < 100_000; i++) {
      const frame = createFrame(random);
      const [own, other] = [read(frame), readByPeer(frame)];
      // The check goes one way: reading what the other library refuses fails here too, because
      // `other` is then undefined.
      if (own && !isDeepStrictEqual(own, other)) expect(own, `frame ${i}: ${toHex(frame)}`).toEqual(other);
      if (own) counts.read++;
      else if (other) counts.refusedAlone++;
      else counts.refused++;
    }
    // Both happen often; what only we refuse are field numbers and lengths that nobody writes.
    expect(counts.read).toBeGreaterThan(10_000);
    expect(counts.refused).toBeGreaterThan(10_000);
    expect(counts.refusedAlone).toBeLessThan(100);
  });

  test('over USB give what their announced length holds, or an error', async () => {
    const random = createRandom(4);
    let received = 0;
    for (let i = 0; i < 10_000; i++) {
      // With the two signature bytes in front, even an empty frame yields one chunk.
      const frame = Buffer.concat([Buffer.from('##'), createFrame(random)]);
      const chunks = Array.from({ length: Math.ceil(frame.length / 63) }, (_, n) =>
        frame.subarray(n * 63, n * 63 + 63),
      );
      // Padded as the reports are: a frame of 70 bytes takes two chunks, so 126 bytes arrive, and
      // an announced length of up to 118 can be met with the zeros at the end.
      const stream = Buffer.concat([frame, Buffer.alloc(chunks.length * 63 - frame.length)]);
      const end = 8 + stream.readUInt32BE(4);
      // Without the signature the bytes form a daemon frame. A length beyond the stream makes the
      // receiver run dry, so an error is expected.
      const expected = end <= stream.length ? read(stream.subarray(2, end)) : undefined;
      const own = await protocol.receiveAndParse(root, receiverOf(chunks)).catch(() => undefined);
      expect(own, `frame ${i}: ${toHex(frame)}`).toEqual(expected);
      if (own) received++;
    }
    // Equal results would also come from refusing everything; this demands that many frames are
    // really read.
    expect(received).toBeGreaterThan(1000);
  });
});
