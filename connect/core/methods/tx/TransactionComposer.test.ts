/*
 * Builds composers around a made-up account and checks which coins they keep, where change goes,
 * and what the fee levels report. The `create` helper turns a list of amounts into coins of one
 * account and pairs them with a single payment, so a test varies just the numbers it cares about.
 * The real composing code runs underneath, so expected fees follow from actual transaction sizes.
 * Only the backend is faked, by passing `init` objects with the two calls it needs.
 */
import type { Utxo } from '@orvel/backends';
import { networks } from '@orvel/utxo';
import { expect, test } from 'vitest';
import type { Blockchain } from '../../../backend/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { TransactionComposer } from './TransactionComposer.ts';

const coinInfo = {
  type: 'bitcoin',
  shortcut: 'BTC',
  defaultFees: { High: 200, Normal: 140, Economy: 70, Low: 10 },
  minFee: 1,
  maxFee: 2000,
  blocktime: 10,
  dustLimit: 546,
  network: networks.bitcoin,
} as unknown as BitcoinCoinInfo;

const somebody = '1BoatSLRHtKNngkdXEeobR76b53LETtpyT';
const base = "m/44'/0'/0'";
const fresh = { address: somebody, path: `${base}/1/7`, transfers: 0 };
const used = { ...fresh, path: `${base}/1/6`, transfers: 2 };

/**
 * The coins share one transaction id and differ in `vout`, which keeps them from being merged as
 * repeats. Their address is also the one in the default change list, which is why they come out as
 * `own`.
 */
const create = (amounts: string[], amount: string, change: object[] = [used, fresh]) => {
  const utxo = amounts.map((value, vout) => ({
    txid: '01'.repeat(32),
    vout,
    amount: value,
    blockHeight: 1,
    address: somebody,
    path: `${base}/0/5`,
  }));
  return new TransactionComposer({
    account: {
      type: 'p2pkh',
      label: '',
      descriptor: '',
      address_n: pathUtils.getHDPath(base),
      addresses: { change } as never,
    },
    utxo: utxo as Utxo[],
    coinInfo,
    outputs: [{ type: 'complete', address: somebody, amount }],
  });
};

test('dust is left alone', () => {
  expect(create(['546', '547'], '1').utxos).toMatchObject([{ value: '547', addressPath: [0, 5], own: true }]);
  // With its only coin dropped as dust, the composer has nothing to spend and gives up before
  // composing anything.
  expect(create(['546'], '1').composeAllFeeLevels()).toBe(false);
});

test.each([
  ['the next address that nobody has paid to', [used, fresh], 7],
  ['one that was used, when there is no other', [used], 6],
])('the change goes to %s', (_, change, index) => {
  const result = create(['100000'], '5000', change).compose('10');
  const outputs = result.type === 'final' && result.transaction.outputs.sorted;
  expect(outputs).toContainEqual({
    path: [...pathUtils.getHDPath(base), 1, index],
    value: expect.any(String),
  });
  expect(create(['100000'], '5000', []).compose('10')).toEqual({
    type: 'error',
    error: 'The account has no change address',
  });
});

test('when no level is affordable a lower fee is looked for', () => {
  // One input and one output take 192 bytes, and 1200 is left for the fee. The lowest level, 10,
  // would need 1920; rate 7 still needs 1344, while rate 6 needs 1152. The other 48 is too small
  // for a change output and is added, giving the fee of 1200.
  const composer = create(['101200'], '100000');
  expect(composer.composeAllFeeLevels()).toBe(true);
  expect(composer.getFeeLevelList()).toMatchObject([
    ...['high', 'normal', 'economy', 'low'].map((name) => ({ name, fee: '0', disabled: true })),
    { name: 'custom', feePerByte: '6', fee: '1200', total: '101200' },
  ]);
  // Here 100 is left, less than the 192 that the minimum rate of 1 costs.
  expect(create(['100100'], '100000').composeAllFeeLevels()).toBe(false);
});

test('levels take the estimates of the backend, or stay as they are without', async () => {
  const composer = create(['1000000'], '100000');
  const getNetworkInfo = async () => ({ blockHeight: 800 });
  const estimateFee = async ({ blocks }: { blocks: number[] }) =>
    blocks.map((target) => ({ feePerUnit: target < 100 ? '3000' : '1000' }));
  // A rejected estimate must not make `init` fail: the default of 140 stays. The 60 minutes are 6
  // blocks of 10 minutes.
  await composer.init({ getNetworkInfo, estimateFee: () => Promise.reject(new Error()) } as never);
  composer.composeAllFeeLevels();
  expect(composer.getFeeLevelList()[1]).toMatchObject({ name: 'normal', feePerByte: '140', minutes: 60 });

  await composer.init({ getNetworkInfo, estimateFee } as unknown as Blockchain);
  expect(composer.blockHeight).toBe(800);
  composer.composeAllFeeLevels();
  expect(composer.getFeeLevelList()).toMatchObject([
    { feePerByte: '3', minutes: 10 },
    { feePerByte: '3' },
    { feePerByte: '3' },
    { feePerByte: '1' },
  ]);
  // A remainder that would be dust goes to the fee, and into its rate.
  const exact = create(['100600'], '98000');
  // At rate 12 the 192 bytes cost 2304 of the 2600 left over. The remaining 296 is below the dust
  // limit of 546, so the whole 2600 is paid and the stored rate rises to about 13.54.
  exact.composeCustomFee('12');
  expect(exact.getFeeLevelList().at(-1)).toMatchObject({ name: 'custom', fee: '2600' });
  expect(Number(exact.feeLevels.levels.at(-1)!.feePerUnit)).toBeCloseTo(2600 / 192, 5);
});
