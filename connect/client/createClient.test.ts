/*
 * Tests the client against made-up cores, without loading a page. `open` returns the client with a
 * list of the cores it has opened; a test decides when each one appears and what it says, and so
 * can play out starts, failures and closings in a chosen order.
 */
import { expect, test, vi } from 'vitest';
import { settings } from '../test/startHost.ts';
import { type CoreConnection, createClient, type OpenCore } from './createClient.ts';

/** A core that is there when the test says so, and answers what the test has it say. */
const open = () => {
  const cores: {
    appear(): void;
    post: CoreConnection['post'];
    close: () => void;
    say: (m: object) => void;
  }[] = [];
  const openCore: OpenCore = (_settings, onMessage) =>
    new Promise((resolve) => {
      const connection = { post: vi.fn(), close: vi.fn() };
      cores.push({ ...connection, say: onMessage, appear: () => resolve(connection) });
    });
  return { cores, client: createClient(openCore) };
};
const LOADED = { event: 'UI_EVENT', type: 'iframe-loaded' };

test('a client that is closed while it opens stays closed, and may open again', async () => {
  const { cores, client } = open();
  const first = expect(client.init(settings)).rejects.toMatchObject({ code: 'Init_NotInitialized' });
  client.dispose();
  const second = client.init(settings);
  for (const core of cores) core.appear();
  await first;
  // The first core appears only after its start was given up, so `init` closes it on arrival; the
  // second belongs to the current start and stays open.
  expect(cores.map(({ close }) => vi.mocked(close).mock.calls.length)).toEqual([1, 0]);
  cores[1]!.say(LOADED);
  await second;

  const call = client.getFeatures();
  expect(cores[1]!.post).toHaveBeenLastCalledWith({
    type: 'iframe-call',
    id: 1,
    payload: { method: 'getFeatures' },
  });
  client.dispose();
  expect(await call).toMatchObject({ success: false, payload: { code: 'Init_NotInitialized' } });
});

test('the listeners of a stream hear an event before those of its type', async () => {
  const { cores, client } = open();
  const heard: unknown[] = [];
  client.on('ui-button', (payload) => heard.push(payload));
  client.on('UI_EVENT', (event) => heard.push(event));
  void client.init(settings);
  const event = { event: 'UI_EVENT', type: 'ui-button', payload: { code: 'x' } };
  cores[0]!.say(event);
  expect(heard).toEqual([event, event.payload]);
});

test('the start takes a preloaded core, and tells of one that has failed before', async () => {
  const { cores, client } = open();
  client.preload(settings);
  cores[0]!.appear();
  // No start is waiting yet, so the error is kept in the preloaded promise, and the `init` below
  // fails with it. The core is closed and a later preload opens a new one.
  cores[0]!.say({ event: 'UI_EVENT', type: 'iframe-error', payload: { error: 'No code' } });
  await expect(client.init(settings)).rejects.toThrow('No code');
  expect(cores[0]!.close).toHaveBeenCalledOnce();

  client.preload(settings);
  const started = client.init(settings);
  cores[1]!.appear();
  cores[1]!.say(LOADED);
  await started;
  // One core failed and one was preloaded: a third would mean that `init` had ignored the
  // preloaded one.
  expect(cores).toHaveLength(2);
});
