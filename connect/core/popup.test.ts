/*
 * Runs the core for a web host with the popup setting on, while a BroadcastChannel in the test
 * plays the popup and answers from a table. The tests compare two views: what the popup has seen,
 * and which events and results have reached the host.
 */
import { expect, test } from 'vitest';
import type { CoreEventMessage, Payload } from '../message/index.ts';
import { startHost, waitFor } from '../test/startHost.ts';

const CIPHER = { path: "m/10015'/0'", key: 'k', value: '00'.repeat(16), encrypt: true, askOnEncrypt: true };

test('for a host on the web a popup asks the user, and the host hears only of what was allowed', async () => {
  const timestamp = Date.now();
  const host = await startHost({
    settings: { popup: true, env: 'web', timestamp },
    surroundings: { hostOrigin: 'https://shop.example' },
  });
  const { connect, events } = host;

  // Has to be named after the env and timestamp of the settings, or the two sides don't meet.
  const popup = new BroadcastChannel(`web-${timestamp}`);
  const seen: CoreEventMessage[] = [];
  // Keyed by the type of the request; messages without an entry are recorded but get no answer.
  const answers: Record<string, Payload> = {
    'ui-request_window': { type: 'popup-handshake' },
    'ui-request_permission': { type: 'ui-receive_permission', payload: { granted: true, remember: false } },
    'ui-request_confirmation': { type: 'ui-receive_confirmation', payload: false },
  };
  popup.onmessage = (event) => {
    const { data } = event as MessageEvent<CoreEventMessage>;
    // A channel doesn't hear its own messages, so the popup-handshake expected in this list is one
    // sent by the core.
    seen.push(data);
    const answer = answers[data.type!];
    if (answer) popup.postMessage({ event: 'UI_EVENT', ...answer });
  };

  await waitFor(async () => (await connect.getFeatures()).success, 'the device');
  expect(events.map(({ event }) => event)).not.toContain('DEVICE_EVENT');
  expect(seen.map(({ type }) => type)).not.toContain('ui-request_permission');

  // Taken before the call, because the device is announced to the host only once the permission
  // has been granted.
  const connected = host.next('device-connect');
  expect(await connect.cipherKeyValue(CIPHER)).toMatchObject({ success: true });
  expect(seen.map(({ type }) => type)).toEqual(
    expect.arrayContaining(['popup-handshake', 'ui-request_permission', 'ui-button']),
  );
  expect(await connected).toMatchObject({ type: 'acquired' });
  expect(events.map(({ event, type }) => `${event} ${type}`)).not.toContain(
    'TRANSPORT_EVENT transport-start',
  );

  expect(await connect.wipeDevice()).toMatchObject({ payload: { code: 'Method_NotAllowed' } });
  popup.close();
  await host.stop();
});

test("a host whose popup never opens doesn't keep the device for ever", async () => {
  // No channel is opened here, so the handshake stays unanswered until the timeout ends the call.
  const host = await startHost({
    settings: { popup: true, env: 'web', timestamp: Date.now(), interactionTimeout: 1 },
    surroundings: { hostOrigin: 'https://shop.example' },
  });
  await waitFor(async () => (await host.connect.getFeatures()).success, 'the device');
  expect(await host.connect.cipherKeyValue(CIPHER)).toMatchObject({
    payload: { code: 'Method_Cancel', error: 'Interaction timeout' },
  });
  // Succeeds only if the timed-out call has let go of the device.
  expect(await host.connect.getFeatures()).toMatchObject({ success: true });
  await host.stop();
});

test('a page without an origin of its own is not believed who it is', async () => {
  // Browsers write "null" for an opaque origin; the origin claimed in the settings doesn't replace
  // it.
  const claim = startHost({
    surroundings: { hostOrigin: 'null' },
    settings: { origin: 'http://localhost' } as object,
  });
  await expect(claim).rejects.toThrow('The host page has no origin of its own');
});
