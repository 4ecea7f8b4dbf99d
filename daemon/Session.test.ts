/*
 * Drives a Session over links made up in the test, with hand-built frames in place of a device's
 * answers. Each test starts a session, whose link notes what happens on it, and feeds answers back
 * through `message`. What was sent, or the order of events, then shows how the session treats a
 * departed client or a Cancel.
 */
import { expect, test } from 'vitest';
import { Session } from './Session.ts';

const CANCEL = 20;

const createFrame = (type: number) => {
  const frame = Buffer.alloc(6);
  frame.writeUInt16BE(type);
  return frame;
};

test.each([
  ['a question', [1, 27], true],
  ['a seed that is being typed', [45, 47], false],
  ['firmware that waits for its fingerprint to be confirmed', [7], false],
  ['a seed that is being written down', [34, 27], false],
])('of a client that has gone, %s is taken back: %j, %s', async (_, types, isTakenBack) => {
  const sent: number[] = [];
  const session = new Session('1');
  await session.start(async (listener) => ({
    send: async (frame) => {
      const type = frame.readUInt16BE();
      sent.push(type);
      // The last message waits for the person.
      if (type !== types.at(-1)) listener.message(createFrame(3));
    },
    close: async () => {},
  }));
  for (const type of types.slice(0, -1)) await session.call(createFrame(type));
  const waiting = session.call(createFrame(types.at(-1)!));
  const ended = session.end(new Error('client gone'));
  // `end` has already run to its first await, so a backup or an installation has its own reader
  // queued for this frame. Type 2 is no ButtonRequest, so that work then counts as done.
  session.message(createFrame(2));
  await Promise.all([expect(waiting).rejects.toThrow('client gone'), ended]);
  expect(sent.includes(CANCEL)).toBe(isTakenBack);
});

test('a PIN that the device asks for once its client has gone is left unasked, though a backup would follow', async () => {
  const sent: number[] = [];
  const session = new Session('1');
  await session.start(async () => ({
    send: async (frame) => void sent.push(frame.readUInt16BE()),
    close: async () => {},
  }));
  const waiting = session.call(createFrame(34));
  const ended = session.end(new Error('client gone'));
  // Type 0x001a is 26, a ButtonRequest; its 2 payload bytes, 8 and 0x14 = 20, mark PIN entry. The
  // backup no longer counts as begun, so no ButtonAck follows.
  session.message(Buffer.from('001a000000020814', 'hex'));
  await Promise.all([expect(waiting).rejects.toThrow('client gone'), ended]);
  expect(sent).toEqual([34]);
});

test.each([
  ['a new request gets its own answer', 55, 17],
  ['what went on with the cancelled conversation gets the failure', 27, 3],
])('after a Cancel that the device answers late, %s', async (_, next, expected) => {
  const sent: number[] = [];
  const session = new Session('1');
  await session.start(async () => ({
    async send(frame) {
      const type = frame.readUInt16BE();
      sent.push(type);
      setTimeout(() => session.message(createFrame(type === CANCEL ? 3 : 17)), type === CANCEL ? 50 : 0);
    },
    close: async () => {},
  }));
  await session.post(createFrame(CANCEL));
  expect((await session.call(createFrame(next))).readUInt16BE()).toBe(expected);
  // A 55 waits for the failure, drops it from the inbox and is then sent. A 27 is an
  // acknowledgement, so it gets the unread failure and never reaches the device.
  expect(sent).toEqual(expected === 17 ? [CANCEL, next] : [CANCEL]);
});

test('the next holder doesn’t get the answer to a Cancel that was on its way when the session ended', async () => {
  const events: string[] = [];
  const session = new Session('1');
  await session.start(async () => ({
    async send() {
      setTimeout(() => {
        events.push('answered');
        session.message(createFrame(3));
      }, 50);
    },
    close: async () => void events.push('closed'),
  }));
  await session.post(createFrame(CANCEL));
  await session.end(new Error('session released'));
  expect(events).toEqual(['answered', 'closed']);
});
