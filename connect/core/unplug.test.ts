/*
 * Pulls the cable in the middle of calls and checks, for each transport, that the call ends
 * quickly with `Device_Disconnected` and that the device works once it is plugged in again. The
 * steps come from a table that pairs a call with the event showing how far it has got. They run in
 * order on one host, so each must leave the device plugged in and usable for the next. A second
 * test covers the opposite case, where the work was done before the cable was pulled and the call
 * has to stay a success.
 */
import { expect, test, vi } from 'vitest';
import { Device, DeviceList } from '../device/index.ts';
import { typePin } from '../test/person.ts';
import { startHost, TRANSPORTS } from '../test/startHost.ts';

type Host = Awaited<ReturnType<typeof startHost>>;

/**
 * `askOnEncrypt` is needed because the ciphering step waits for a `ui-button` event before it
 * pulls the cable.
 */
const CIPHER = { path: "m/10015'/0'", key: 'k', value: '00'.repeat(16), encrypt: true, askOnEncrypt: true };
const ADDRESS = { path: "m/84'/0'/0'/0/0", coin: 'btc', showOnBrenik: true };
/**
 * About two megabytes, so that sending is still going on when the first progress event is heard.
 */
const image = new TextEncoder().encode(`QVXF\u0001\u000b\u0002${'x'.repeat(2_000_000)}`);

/** What the host is doing, and what it has just heard when the cable is pulled. */
const STEPS: [name: string, call: (host: Host) => Promise<unknown>, event?: string, bootloader?: true][] = [
  ['reading the features', ({ connect, path }) => connect.getFeatures({ device: { path } })],
  ['taking the device', ({ connect }) => connect.getFeatures(), 'device-changed'],
  ['asking for the PIN', ({ connect }) => connect.getDeviceState(), 'ui-request_pin'],
  ['waiting for a press', ({ connect }) => connect.changePin({ remove: true }), 'ui-button'],
  ['showing an address', ({ connect }) => connect.getAddress(ADDRESS), 'ui-button'],
  ['ciphering', ({ connect }) => connect.cipherKeyValue(CIPHER), 'ui-button'],
  [
    'asking for a word',
    ({ connect }) => connect.recoveryDevice({ dry_run: true, word_count: 12 }),
    'ui-request_word',
  ],
  [
    'sending firmware',
    ({ connect }) => connect.firmwareUpdate({ binary: image }),
    'ui-firmware-progress',
    true,
  ],
];

test.each(TRANSPORTS)(
  '%s: pulling the cable ends every call, and the device works again',
  async (transport) => {
    // Nobody else waits for the device.
    vi.spyOn(DeviceList.prototype, 'getAuthPenalty').mockReturnValue(0);
    const host = await startHost({ transport, model: 'ilvar', pin: '12', auto: true });
    const { connect, device } = host;
    await host.connected();
    for (const [name, call, event, bootloader] of STEPS) {
      // This step needs the device in its bootloader. The plain `plug` at the end of the round
      // comes without that argument.
      if (bootloader) {
        await device.control('unplug');
        const back = host.next('device-connect');
        await device.control('plug', 'bootloader');
        await back;
      }
      // The PIN is typed in the background for all steps but the one that stops at the PIN
      // request, which must stay unanswered until the cable is pulled.
      const stopTyping = event === 'ui-request_pin' ? undefined : typePin(host, '12');
      // Nobody is asked here: the device has to be slow enough to be caught.
      if (!event?.startsWith('ui-')) await device.control('delay', 1000);
      // Both promises are taken before the call starts. A step without an event has nothing to
      // wait for, so its cable is pulled right after the call has begun.
      const heard = event ? host.next(event) : undefined;
      const gone = host.next('device-disconnect');
      const response = call(host);
      await heard;
      // The clock starts only when the step has been reached, so the limit of 2000 ms covers the
      // unplugging and the end of the call, not the way there.
      const start = performance.now();
      await device.control('unplug');
      const result = await response;
      // Soft checks carry the name of the step and let the remaining steps run after a failure.
      expect.soft(performance.now() - start, name).toBeLessThan(2000);
      expect.soft(result, name).toMatchObject({ success: false, payload: { code: 'Device_Disconnected' } });

      stopTyping?.();
      await gone;
      const back = host.next('device-connect');
      await device.control('plug');
      await back;
      expect.soft(await connect.getFeatures(), name).toMatchObject({ success: true });
    }
    await host.stop();
  },
);

test.each(TRANSPORTS)(
  '%s: a setting stays a success when the cable is pulled right after',
  async (transport) => {
    const host = await startHost({ transport });
    await host.connected();
    // The real method is kept before the spy replaces it. The first read that follows then pulls
    // the cable and goes on with the real read on the same device, so it is the reading after the
    // change that meets the missing device.
    const { getFeatures } = Device.prototype;
    vi.spyOn(Device.prototype, 'getFeatures').mockImplementationOnce(async function (this: Device) {
      await host.device.control('unplug');
      await getFeatures.call(this);
    });
    expect(await host.connect.applySettings({ label: 'Savings' })).toMatchObject({ success: true });
    await host.next('device-disconnect', 0);
    await host.stop();
  },
);
