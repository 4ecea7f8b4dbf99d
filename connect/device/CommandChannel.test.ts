/*
 * Plays scripted conversations between a channel and a device. `connect` queues the device's
 * replies and records what is sent, so a test can check both the outcome of a call and the answers
 * given on the way. Prompts reach the test as events of the device, and a listener registered
 * before the call answers them. The firmware version passed to `connect` matters where the
 * protocol differs by model or age.
 */
import type { DeviceTransport } from '@orvel/transport';
import { beforeEach, expect, test, vi } from 'vitest';
import { CommandChannel } from './CommandChannel.ts';
import { Device } from './Device.ts';
import { DeviceCommands } from './DeviceCommands.ts';
import type { Features } from './messageTypes.ts';

type Message = [type: string, message?: object];

/** A device that gives the replies in their order, and the channel to it. */
const connect = (replies: Message[], [major, minor, patch]: number[] = [2, 4, 3]) => {
  const sent: Message[] = [];
  const transport = {
    call: vi.fn(async (_session: string, type: string, message: object) => {
      sent.push([type, message]);
      // Once the script runs out, a failure is sent, so a call too many ends with an error instead
      // of hanging.
      const [reply, fields = {}] = replies.shift() ?? ['Failure', { message: 'nothing more to say' }];
      return { type: reply, message: fields };
    }),
    read: vi.fn(() => new Promise(() => undefined)),
    post: vi.fn(async () => undefined),
  };
  const device = new Device(transport as unknown as DeviceTransport, {
    path: '1',
    session: '1',
    debugSession: null,
    debug: false,
  });
  // Set by hand, as no features are asked of the scripted device.
  device.features = { major_version: major, minor_version: minor, patch_version: patch } as Features;
  const channel = new CommandChannel(device, device.transport, '1');
  return { device, channel, sent, transport };
};

// A test below turns on fake timers and leaves them on; the next one needs the real clock.
beforeEach(() => {
  vi.useRealTimers();
});

test('answers what the device asks on the way, and gives only the last reply', async () => {
  const { device, channel, sent } = connect([
    ['ButtonRequest', { code: 'ButtonRequest_ProtectCall', pages: null }],
    ['PinMatrixRequest', { type: 'PinMatrixRequestType_Current' }],
    ['EntropyRequest'],
    ['Address', { address: 'mk' }],
  ]);
  const asked: string[] = [];
  device.on('button', (_device, { code }) => void asked.push(`button ${code}`));
  device.on('pin', (_device, type, answer) => {
    asked.push(`pin ${type}`);
    answer(null, '123');
  });

  const reply = await channel.typedCall('GetAddress', 'Success|Address', {});
  expect(reply).toEqual({ type: 'Address', message: { address: 'mk' } });
  expect(asked).toEqual(['button ButtonRequest_ProtectCall', 'pin PinMatrixRequestType_Current']);
  // Entry 0 is the call itself; the answers to the three prompts follow in order.
  expect(sent.slice(1, 3)).toEqual([
    ['ButtonAck', {}],
    ['PinMatrixAck', { pin: '123' }],
  ]);
  // Only the length of the entropy is compared, not its content.
  const [type, { entropy }] = sent[3] as [string, { entropy: string }];
  expect([type, entropy.length]).toEqual(['EntropyAck', 64]);
});

// A text from the device wins. If it is null or empty, the code decides the text, and without a
// code a general sentence is used and `code` is undefined rather than null.
test.each([
  [{ code: 'Failure_ActionCancelled', message: null }, 'Failure_ActionCancelled', 'Action cancelled by user'],
  [{ code: 'Failure_FirmwareError', message: '' }, 'Failure_FirmwareError', 'Firmware installation failed'],
  [{ code: 'Failure_PinInvalid', message: 'Wrong PIN' }, 'Failure_PinInvalid', 'Wrong PIN'],
  [{ code: 'Failure_PinInvalid', message: null }, 'Failure_PinInvalid', 'PIN invalid'],
  [{ code: null, message: null }, undefined, 'The device could not complete the request'],
])('a failure %j of the device', async (failure, code, message) => {
  const { channel } = connect([['Failure', failure]]);
  await expect(channel.typedCall('GetAddress', 'Address')).rejects.toMatchObject({ code, message });
});

test('an unexpected reply is named, after at most a second for a message that follows it', async () => {
  vi.useFakeTimers();
  const { channel, transport } = connect([['Success']]);
  const call = channel.typedCall('GetAddress', 'Address');
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes.
  const outcome = expect(call).rejects.toThrow(
    'assertType: Response of unexpected type: Success. Should be Address',
  );
  // `read` never settles here, so only the passing of time can end the wait for a further message.
  await vi.advanceTimersByTimeAsync(1000);
  await outcome;
  expect(transport.read).toHaveBeenCalledOnce();
});

test('recovery words are the same whatever the language of the system', async () => {
  const { device, channel, sent } = connect([
    ['WordRequest', { type: 'WordRequestType_Plain' }],
    ['Success'],
  ]);
  const turkish = vi.spyOn(String.prototype, 'toLocaleLowerCase').mockReturnValue('ıdentity');
  device.on('word', (_device, _type, answer) => answer(null, 'Identity'));
  await channel.typedCall('RecoveryDevice', 'Success');
  expect(sent[1]).toEqual(['WordAck', { word: 'identity' }]);
  // Restored by hand, since this file has no general clean-up of mocks.
  turkish.mockRestore();
});

/**
 * Columns after the name: firmware, fields of the request, the user's answer, the internal state
 * beforehand, and the expected reply. A null answer means that the user must not be asked, either
 * because the device asks by itself or because a state is already there.
 */
const PASSPHRASE = { passphrase: 'a', passphraseOnDevice: false, cache: true };
test.each([
  ['current firmware', [2, 4, 3], {}, PASSPHRASE, undefined, { passphrase: 'a' }],
  [
    'typed on the device',
    [2, 4, 3],
    {},
    { ...PASSPHRASE, passphraseOnDevice: true },
    undefined,
    { on_device: true },
  ],
  ['old second model', [2, 2, 0], {}, PASSPHRASE, 'aa', { passphrase: 'a', _state: 'aa' }],
  ['old second model asks itself', [2, 2, 0], { _on_device: true }, null, 'aa', { _state: 'aa' }],
  ['old first model', [1, 8, 3], {}, PASSPHRASE, undefined, { passphrase: 'a' }],
  ['old first model, cached', [1, 8, 3], {}, null, 'b', { passphrase: 'b' }],
])('passphrase: %s', async (_name, version, request, given, internal, expected) => {
  const { device, channel, sent } = connect([['PassphraseRequest', request], ['Success']], version);
  device.setInternalState(internal);
  const ask = vi.fn((_device, answer) => answer(given));
  device.on('passphrase', ask);
  await channel.typedCall('Ping', 'Success');
  expect(ask).toHaveBeenCalledTimes(given ? 1 : 0);
  expect(sent[1]).toEqual(['PassphraseAck', expected]);
  // For the first model the internal state is the passphrase itself: with none before, "a" is kept
  // after the call, while an earlier "b" stays and is what was sent.
  if (version[0] === 1) expect(device.getInternalState()).toBe(internal ?? 'a');
});

test('a prompt that is cancelled, or that nobody can answer, cancels the request on the device', async () => {
  const refusal: Message = ['Failure', { code: 'Failure_PinCancelled', message: 'PIN cancelled' }];
  // Two rounds, each a prompt and the refusal with which the device meets the cancellation.
  const { device, channel, sent } = connect([['PinMatrixRequest'], refusal, ['PinMatrixRequest'], refusal]);
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // No listener for the PIN exists yet, so the channel warns and cancels on its own.
  await expect(channel.typedCall('Ping', 'Success')).rejects.toMatchObject({ code: 'Failure_PinCancelled' });
  expect(warn).toHaveBeenCalledOnce();

  // This listener never calls its answer function; cancelling the channel has to be enough to end
  // the call.
  device.on('pin', () => void channel.cancel());
  await expect(channel.typedCall('Ping', 'Success')).rejects.toMatchObject({ code: 'Failure_PinCancelled' });
  // One cancellation for each prompt, and no PIN reply in between.
  expect(sent.map(([type]) => type)).toEqual(['Ping', 'Cancel', 'Ping', 'Cancel']);
  warn.mockRestore();
});

test('nothing is sent once the session is over', async () => {
  const { channel, sent } = connect([]);
  channel.dispose();
  await expect(channel.typedCall('Ping', 'Success')).rejects.toThrow(
    'typedCall: DeviceCommands already disposed',
  );
  // Unlike a call, cancelling after the end resolves quietly, also without sending.
  await channel.cancel();
  expect(sent).toEqual([]);
});

test('an answer without an address is no address', async () => {
  // The type is the expected one but the message is empty, so a matching type alone must not pass
  // as success.
  const { device } = connect([['EthereumAddress']]);
  const commands = new DeviceCommands(device, device.transport, '1');
  await expect(commands.ethereumGetAddress({ address_n: [0] })).rejects.toThrow('no address');
});
