/*
 * Asks a running host for Cardano addresses, public keys and script hashes, and checks the answers
 * with firmware on both sides of 2.4.3. That version decides where a reward address has its key
 * and whether scripts can have addresses. `start` fills the shared `host` before the tests of a
 * group, so `getAddress` works only inside them.
 */
import { BridgeV2 } from '@orvel/transport';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { CARDANO } from '../../../constants/index.ts';
import { startHost } from '../../../test/startHost.ts';
import { succeed } from '../../../test/startWallet.ts';
import type { CardanoAddressParameters } from './cardanoAddressParameters.ts';

const { CardanoAddressType: TYPE, CardanoNativeScriptType: SCRIPT } = CARDANO;

const path = "m/1852'/1815'/0'/0/0";
const stakingPath = "m/1852'/1815'/0'/2/0";
const paymentScriptHash = '01'.repeat(28);
const network = { networkId: 1, protocolMagic: CARDANO.PROTOCOL_MAGICS.mainnet };

let host: Awaited<ReturnType<typeof startHost>>;
const start = (firmware: string) => {
  beforeAll(async () => {
    host = await startHost({ firmware });
    await host.connected();
  });
  afterAll(() => host.stop());
};
/**
 * The options are spread last, so they can override the network as well as add fields.
 */
const getAddress = (addressParameters: CardanoAddressParameters, options = {}) =>
  host.connect.cardanoGetAddress({ addressParameters, ...network, ...options });

/**
 * Used with both firmwares: the key travels in a different field, but the address has the same
 * form.
 */
const STAKE = /^stake1u/;

describe('with firmware 2.4.3', () => {
  start('2.4.3');

  // A row holds the parameters, the form of the address and the two paths expected back. `m/`
  // stands for an empty path, as with a script that has no key of its own.
  test.each([
    [{ addressType: TYPE.BASE, path, stakingPath }, /^addr1q/, path, stakingPath],
    [{ addressType: TYPE.ENTERPRISE_SCRIPT, paymentScriptHash }, /^addr1w/, 'm/', 'm/'],
    [
      {
        addressType: TYPE.POINTER,
        path,
        certificatePointer: { blockIndex: 1, txIndex: 2, certificateIndex: 3 },
      },
      /^addr1g/,
      path,
      'm/',
    ],
    // The key of a stake moves to where this firmware looks for it.
    [{ addressType: TYPE.REWARD, path: stakingPath }, STAKE, 'm/', stakingPath],
  ])('%o', async (parameters, form, serializedPath, serializedStakingPath) => {
    const result = await succeed(getAddress(parameters));
    expect(result).toMatchObject({ serializedPath, serializedStakingPath, ...network });
    expect(result.address).toMatch(form);
    // `path` is left out because a reward key comes back in the other field. `stakingPath` is
    // overridden after the spread, since it goes in as text and returns as an array of numbers.
    const { path: _, paymentScriptHash: __, ...kept } = parameters as CardanoAddressParameters;
    expect(result.addressParameters).toMatchObject({ ...kept, stakingPath: expect.any(Array) });
  });

  test('a stake has one key, and the oldest derivation is a choice like the others', async () => {
    const both = await getAddress({ addressType: TYPE.REWARD, path, stakingPath });
    const error = 'Only stakingPath is allowed for CardanoAddressType.REWARD';
    expect(both).toMatchObject({ success: false, payload: { error } });

    const sent = vi.spyOn(BridgeV2.prototype, 'call');
    // 0 is falsy, so this would fail if the default were chosen by truthiness instead of by
    // absence.
    await succeed(host.connect.cardanoGetPublicKey({ path: "m/1852'/1815'/0'", derivationType: 0 }));
    const request = sent.mock.calls.find(([, name]) => name === 'CardanoGetPublicKey');
    expect(request![2].derivation_type).toBe(0);
  });

  test('the hash of a script within scripts', async () => {
    const displayFormat = CARDANO.CardanoNativeScriptHashDisplayFormat.POLICY_ID;
    const key = { type: SCRIPT.PUB_KEY, keyPath: "m/1854'/1815'/0'/0/0" };
    // `choice` holds `key` itself, not a copy, so a later change to `key` shows up two levels down
    // in any script built from it.
    const choice = { type: SCRIPT.N_OF_K, requiredSignaturesCount: 1, scripts: [key] };
    const until = (invalidHereafter: string) => ({
      type: SCRIPT.ALL,
      scripts: [choice, { type: SCRIPT.INVALID_HEREAFTER, invalidHereafter }],
    });
    const ask = (script: ReturnType<typeof until>) =>
      host.connect.cardanoGetNativeScriptHash({ script, displayFormat });

    const { scriptHash } = await succeed(ask(until('5000')));
    expect(scriptHash).toMatch(/^[0-9a-f]{56}$/);
    // Only the slot differs, so an equal hash would mean that the nested value had been lost on
    // the way.
    expect(await succeed(ask(until('5001')))).not.toEqual({ scriptHash });
    expect(await ask(until('05'))).toMatchObject({ payload: { code: 'Method_InvalidParameter' } });
    // Two components are too few for a key. The error shows that paths are checked inside nested
    // scripts too.
    key.keyPath = "m/1854'/1815'";
    expect(await ask(until('5000'))).toMatchObject({ payload: { error: 'Not a valid path' } });
  });
});

describe('with firmware 2.4.2', () => {
  start('2.4.2');

  test('a stake has its key in the old place, and scripts have no addresses', async () => {
    // The staking path went in, but comes back as `serializedPath`: before 2.4.3 the key is sent
    // as the payment key.
    const { address, serializedPath } = await succeed(getAddress({ addressType: TYPE.REWARD, stakingPath }));
    expect([address, serializedPath]).toEqual([expect.stringMatching(STAKE), stakingPath]);
    expect(await getAddress({ addressType: TYPE.ENTERPRISE_SCRIPT, paymentScriptHash })).toMatchObject({
      payload: { error: 'Address type not supported by device firmware' },
    });
  });
});
