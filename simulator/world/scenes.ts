/*
 * Describes the pasts that a local world can start with, as plain tables of transfers that
 * setScene turns into chain history. Times are relative to the start, so a scene keeps its age
 * whenever it is run. The larger scenes take the usual one and swap only its bitcoin transfers.
 * The tests expect exact balances and counts from these tables, so a changed amount has to be
 * changed there too.
 */
import type { TokenSymbol } from '../chain/ethereum/contracts.ts';
import { RECEIVERS, SCENE_ACCOUNTS } from './accounts.ts';

/** One transfer. A side that is null is a stranger. Amounts are in coins or tokens. */
export type SceneTransfer = [
  daysAgo: number | 'pending',
  from: string | null,
  to: string | null,
  amount: string,
  more?: { token?: TokenSymbol; tag?: number; inputs?: number },
];

/**
 * The keys of "past" are the shortcuts by which setScene looks up the chains; a coin that is left
 * out gets no transfers.
 */
export interface Scene {
  /** By coin, oldest first. */
  past: Record<string, SceneTransfer[]>;
  /** XRP accounts that demand a destination tag. */
  tagged: string[];
}

/**
 * For the bitcoin kinds a descriptor is an extended public key and stands for a whole account; for
 * eth and xrp it is the address itself.
 */
const everyday = SCENE_ACCOUNTS.everyday.descriptor;
const savings = SCENE_ACCOUNTS.savings.descriptor;
const older = SCENE_ACCOUNTS.older.descriptor;
const regtest = SCENE_ACCOUNTS.regtest.descriptor;
const eth = SCENE_ACCOUNTS.eth.descriptor;
const xrp = SCENE_ACCOUNTS.xrp.descriptor;

/** Fourteen months of somebody who buys a little every month, spends now and then, and saves the rest. */
const usual = (): Scene => ({
  past: {
    btc: [
      [425.3, null, older, '0.085'],
      [411.8, null, older, '0.0312'],
      [396.1, null, everyday, '0.01248113'],
      [381.6, older, null, '0.0064'],
      [365.2, null, everyday, '0.01190452'],
      [352.9, older, savings, '0.09'],
      [334.2, null, everyday, '0.01302877'],
      [319.7, everyday, null, '0.00215'],
      [304.1, null, everyday, '0.01156009'],
      [288.5, null, savings, '0.045'],
      [273.2, null, everyday, '0.01087341'],
      [259.9, everyday, null, '0.0148'],
      [243.1, null, everyday, '0.01214768'],
      [230.4, null, everyday, '0.0275'],
      [212.2, null, everyday, '0.01169925'],
      [205.8, everyday, savings, '0.05'],
      [182.1, null, everyday, '0.01275031'],
      [167.6, savings, null, '0.032'],
      [151.2, null, everyday, '0.01321586'],
      [139.7, everyday, null, '0.00087412'],
      [121.1, null, everyday, '0.01198204'],
      [104.5, null, savings, '0.0625'],
      [90.2, null, everyday, '0.01142697'],
      [76.8, everyday, null, '0.0093'],
      [60.1, null, everyday, '0.0123355'],
      [47.4, null, everyday, '0.018'],
      [41.9, everyday, savings, '0.03'],
      [29.2, null, everyday, '0.01207119'],
      [18.7, everyday, null, '0.00342'],
      [11.3, null, everyday, '0.0056'],
      [5.85, everyday, null, '0.00118265'],
      [5.8, null, everyday, '0.0025'],
      [1.2, null, everyday, '0.01184736'],
      ['pending', null, everyday, '0.0042'],
    ],
    eth: [
      [402.4, null, eth, '0.75'],
      [341.7, null, eth, '0.482193'],
      [297.3, null, eth, '1200', { token: 'USDT' }],
      [266.9, eth, null, '0.21'],
      [221.5, null, eth, '0.9'],
      [193.2, eth, null, '350', { token: 'USDT' }],
      [158.6, null, eth, '412.683190274518830521', { token: 'DAI' }],
      [112.8, eth, null, '0.125'],
      [83.3, null, eth, '0.361058'],
      [52.6, null, eth, '150', { token: 'LOC' }],
      [23.4, null, eth, '275.5', { token: 'USDT' }],
      [8.7, eth, null, '0.048'],
      [3.1, null, eth, '0.22'],
    ],
    xrp: [
      [420.5, null, RECEIVERS.xrp, '320'],
      [420.5, null, RECEIVERS.xrpWithTag, '250000'],
      [310.6, null, xrp, '1500'],
      [187.3, xrp, RECEIVERS.xrpWithTag, '400', { tag: 2_041_877 }],
      [96.8, null, xrp, '825.25'],
      [14.2, xrp, RECEIVERS.xrp, '60'],
    ],
    regtest: [
      [20.4, null, regtest, '1.5'],
      [6.7, null, regtest, '0.042'],
    ],
  },
  tagged: [RECEIVERS.xrpWithTag],
});

/** A shop's account: 10,000 transactions, of which every fifth joins two outputs, so that 6,000 stay unspent. */
const large = (): Scene => {
  const { past, tagged } = usual();
  // Five transfers in a row bring four outputs, spend two and add one as change: 4 - 2 + 1 = 3
  // more unspent, and 2,000 such rounds make 6,000. The first spend has index 4, when four outputs
  // are already there.
  const btc = Array.from({ length: 10_000 }, (_, index): SceneTransfer => {
    // Steps of about 61 minutes, from 425 days ago down to 425 - 9999 * 0.0424 = 1.04 days ago, so
    // the list stays oldest first and ends before the present.
    const daysAgo = 425 - index * 0.0424;
    // Varies the amounts without chance, so every run is alike: index 1 gives "07919" and receives
    // 0.00207919, index 4 gives "31676" and sends 0.00021676. Both forms have eight decimals, as
    // many as bitcoin allows.
    const digits = String((index * 7919) % 100_000).padStart(5, '0');
    return index % 5 === 4
      ? [daysAgo, everyday, null, `0.0002${digits.slice(1)}`, { inputs: 2 }]
      : [daysAgo, null, everyday, `0.00${1 + (index % 3)}${digits}`];
  });
  return { past: { ...past, btc }, tagged };
};

/** A payment on every day of four years, for the graphs. */
const daily = (): Scene => {
  const { past, tagged } = usual();
  // Day 0 lies 1461 days back and the last, day 1460, one day back. The day's number is appended
  // as digits, not added: day 7 pays 0.0017 and day 1460 pays 0.0011460.
  const btc = Array.from(
    { length: 1461 },
    (_, day): SceneTransfer => [1461 - day, null, everyday, `0.001${day}`],
  );
  return { past: { ...past, btc }, tagged };
};

/**
 * Each scene is a function, so a table is built only when asked for and each caller gets its own.
 */
export const SCENES = { empty: (): Scene => ({ past: {}, tagged: [] }), usual, large, daily };

export type SceneName = keyof typeof SCENES;
