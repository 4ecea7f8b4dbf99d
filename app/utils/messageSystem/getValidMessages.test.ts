/*
 * Runs getValidMessages on a config with one action and checks whether its message comes through.
 * A row gives the expected outcome, the conditions, and optionally the parts of the context that
 * differ from the shared one. The operating system is mocked, so the rows don't depend on the
 * machine that runs them.
 */
import { expect, test, vi } from 'vitest';
import type { MessageCondition } from '../../state/MessageSystemState.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { getValidMessages, type MessageContext } from './getValidMessages.ts';

// "NT 10.0" isn't a semantic version by itself; it has to be coerced to 10.0.0 before the range
// "10" can match it.
vi.mock('../env/environment.ts', () => ({ getOsName: () => 'windows', getOsVersion: () => 'NT 10.0' }));

const context: MessageContext = {
  device: createDevice({ features: createFeatures({ vendor: 'Maker' }) }),
  transport: { type: 'Bridge', version: '2.0.31' } as MessageContext['transport'],
  settings: { tor: false, enabledNetworks: ['btc'] },
};

/**
 * An ISO time that many days from now, so that the duration rows don't expire.
 */
const day = (offset: number) => new Date(Date.now() + offset * 86_400_000).toISOString();
/**
 * Matches the device in spite of the case of its model and vendor. The firmware list means "1.x or
 * >=2.5", so the row with "2.4" must fail on the same device.
 */
const sorn = { model: 's', vendor: 'MAKER', firmware: ['1.x', '>=2.5'], variant: 'Regular' };

test.each<[boolean, MessageCondition[], Partial<MessageContext>?]>([
  [true, []],
  [true, [{ environment: { desktop: '!' } }, { browser: { other: '!' } }]],
  [true, [{ duration: { from: day(-1), to: day(1) }, environment: { desktop: '22.1' } }]],
  [false, [{ duration: { from: day(-2), to: day(-1) }, environment: { desktop: '*' } }]],
  [false, [{ environment: { web: '*' } }]],
  [false, [{ environment: { desktop: '<22' } }]],
  [true, [{ os: { windows: '10' } }]],
  [false, [{ os: { windows: '!', linux: '*' } }]],
  [true, [{ settings: [{ eth: true }, { btc: true, tor: false, eth: false }] }]],
  [false, [{ settings: [{ btc: true, tor: true }] }]],
  [true, [{ transport: { bridge: '2.0.31' } }]],
  [false, [{ transport: { bridge: '*' } }], { transport: undefined }],
  [false, [{ devices: [] }]],
  [true, [{ devices: [] }], { device: undefined }],
  [true, [{ devices: [sorn] }]],
  [true, [{ devices: [{ ...sorn, variant: '*' }] }]],
  [false, [{ devices: [sorn] }], { device: undefined }],
  [false, [{ devices: [{ ...sorn, model: '1' }] }]],
  [false, [{ devices: [{ ...sorn, vendor: 'another' }] }]],
  [false, [{ devices: [{ ...sorn, firmware: '2.4' }] }]],
  [false, [{ devices: [{ ...sorn, variant: 'bitcoin-only' }] }]],
])('%s for %j', (isValid, conditions, other) => {
  const message = {
    id: 'a',
    category: 'banner',
    priority: 1,
    variant: 'info',
    content: { en: 'Hello' },
  } as const;
  const config = { sequence: 1, actions: [{ conditions, message }] };
  // The row is spread last, so an explicit undefined takes the device or transport away.
  expect(getValidMessages(config, { ...context, ...other })).toEqual(isValid ? [message] : []);
});
