import type { PartnerManners } from '@orvel/simulator';
import { SCENE_SEED } from '@orvel/simulator';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import { p2wpkh } from '@scure/btc-signer';
import { computeAddress, hexlify } from 'ethers';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { createRandom, readSeeds } from '../../testing/random.ts';
import { createTrader, startTrader } from '../../testing/startTrader.ts';
import { reopenWallet } from '../../testing/startWallet.ts';
import { useDatabases } from '../../testing/useDatabases.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { isFinalStatus } from '../../utils/trade/tradeSelectors.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { createDeviceInstance } from '../device/createDeviceInstance.ts';
import { toggleRememberDevice } from '../device/deviceActions.ts';
import { selectDevice } from '../device/selectDevice.ts';
import { onPassphraseSubmit } from '../modal/modalActions.ts';
import { goto } from '../router/goto.ts';

/** Runs a seed again, or more of them: SEEDS=1,2,3 STEPS=40 ./test randomTrades */
const SEEDS = readSeeds('1');
const STEPS = Number(process.env.STEPS ?? 8);

const COINS = ['btc', 'eth', 'xrp'] as const;
const MINUTE = 60_000;
const MANNERS: PartnerManners[] = [
  {},
  { blank: 'empty', numbers: true },
  { decimals: 5, isTerse: true },
  { keeps: true, texts: true, statuses: 'disordered' },
  { isSlow: true, statuses: 'repeated' },
  { logins: 2, delay: 100 },
  { expires: true },
];
const REQUESTS = [
  'buy/trade',
  'exchange/trade',
  'exchange/watch',
  'sell/fiat/trade',
  'sell/fiat/confirm',
  'sell/voucher/',
];
const HIDDEN = 'hidden';
const DECIMALS: Record<string, number> = { BTC: 8, ETH: 18, XRP: 6 };

const toUnits = (amount: string, ticker: string) =>
  new Decimal(amount).shiftedBy(DECIMALS[ticker]!).decimalPlaces(0, Decimal.ROUND_UP).toFixed();

/** Where each road can begin: the account, and whether it is the hidden wallet's. */
const STARTS: [
  road: 'buy' | 'sell' | 'exchange' | 'swap' | 'spend',
  symbol: NetworkSymbol,
  index?: number,
][] = [
  ['buy', 'btc'],
  ['buy', 'eth'],
  ['sell', 'btc'],
  ['sell', 'btc', 1],
  ['sell', 'eth'],
  ['exchange', 'btc'],
  ['exchange', 'eth'],
  ['exchange', 'xrp'],
  ['swap', 'eth'],
  ['spend', 'btc', 1],
  ['spend', 'eth'],
];

const findHiddenAddresses = () => {
  const root = HDKey.fromMasterSeed(mnemonicToSeedSync(SCENE_SEED, HIDDEN));
  return {
    btc: p2wpkh(root.derive("m/84'/0'/0'/0/0").publicKey!).address!,
    eth: computeAddress(hexlify(root.derive("m/44'/60'/0'/0/0").publicKey!)),
  };
};

test.for(SEEDS)(
  'random trades %i: each is paid at most once and as agreed, and the partner knows in the end',
  { timeout: 900_000 },
  async (seed) => {
    const { random, pick } = createRandom(seed);
    useDatabases();
    const start = Date.now;
    let elapsed = 0;
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => start() + elapsed);
    // What fails with its page, and what the partner's client says of each fault.
    for (const name of ['warn', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
    let trader = await startTrader({
      scene: 'usual',
      networks: [...COINS],
      database: `trades ${seed}`,
      device: { passphrase: true },
    });
    onTestFinished(async () => {
      clock.mockRestore();
      await trader.stop();
    });
    const { world } = trader;
    for (const coin of COINS) {
      const type = coin === 'xrp' ? 'ripple' : 'tallymoor';
      const url = [world.backends[coin]!, `${world.backends[coin]}.2`];
      await trader.host.connect.blockchainSetCustomBackend({ coin, veskar: { type, url } });
    }
    for (const [coin, address] of Object.entries(findHiddenAddresses()))
      await world.pay(coin as 'btc' | 'eth', address);
    await Promise.all([world.mine('btc'), world.mine('eth')]);

    /** By the state of each wallet. */
    const passphrases = new Map<string, string>();
    let opening = '';
    const answerPassphrase = () => {
      let answered: unknown;
      const { getState, dispatch, subscribe } = trader;
      subscribe(() => {
        const { modal } = getState();
        if (modal === answered || modal.context !== '@modal/context-device') return;
        if (modal.windowType !== 'ui-request_passphrase') return;
        answered = modal;
        const { state = '' } = getState().orvel.device ?? {};
        dispatch(onPassphraseSubmit(passphrases.get(state) ?? opening, false));
      });
    };
    answerPassphrase();
    const isDiscovered = () =>
      trader.until(
        (state) =>
          state.orvel.device?.state && getDiscoveryForDevice(state)?.status === DiscoveryStatus.COMPLETED,
        75_000,
      );
    await trader.dispatch(goto('wallet-index', { symbol: 'btc', accountIndex: 0 }));
    await isDiscovered();
    const standard = trader.getState().orvel.device!;
    passphrases.set(standard.state!, '');
    trader.dispatch(toggleRememberDevice(standard));
    opening = HIDDEN;
    await trader.dispatch(createDeviceInstance(trader.getState().orvel.device!));
    await trader.until(({ orvel }) => orvel.device?.state && orvel.device.state !== standard.state);
    await isDiscovered();
    const hidden = trader.getState().orvel.device!;
    passphrases.set(hidden.state!, HIDDEN);
    trader.dispatch(toggleRememberDevice(hidden));
    for (const { descriptor } of trader.getState().wallet.accounts) await world.partner.register(descriptor);

    const log: string[] = [];
    let read = 0;
    const readToasts = () => {
      for (const { entry } of trader.toasts.slice(read)) {
        const { type, txid = '', error = '' } = entry as { type: string; txid?: string; error?: unknown };
        if (txid || error) log.push(`  reads ${type} ${txid.slice(0, 8)} ${error && JSON.stringify(error)}`);
      }
      read = trader.toasts.length;
    };
    const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, random(ms)));
    const isFree = () => {
      const { modal, orvel } = trader.getState();
      return modal.context === '@modal/context-none' && !orvel.locks.length;
    };

    const selectWallet = async (state: string) => {
      await trader.until(isFree);
      const { devices, orvel } = trader.getState();
      if (orvel.device?.state === state) return;
      await trader.dispatch(selectDevice(devices.find((device) => device.state === state)));
      await trader.until((now) => now.orvel.device?.state === state);
    };
    const reopen = async () => {
      readToasts();
      log.push('reopens');
      trader = createTrader(await reopenWallet(trader), trader.surroundings);
      read = 0;
      answerPassphrase();
      await trader.until(({ orvel }) => orvel.device?.connected && orvel.device.state);
      await trader.dispatch(goto('wallet-index', { symbol: 'btc', accountIndex: 0 }));
      await isDiscovered();
    };
    const leave = async () => {
      if (!isFree()) return;
      log.push('  leaves');
      await pick([
        () => trader.dispatch(goto('orvel-index')),
        () => trader.dispatch(goto('wallet-index', { symbol: pick(COINS), accountIndex: 0 })),
        () => selectWallet(pick([...passphrases.keys()])),
      ])();
    };

    /** Goes to the end of a road, unless the user or the program leaves it. */
    const follow = async (road: Promise<unknown>) => {
      const end = road.catch((error: Error) => void log.push(`  ${error.message.slice(0, 300)}`));
      const fate = random(8);
      if (fate < 2) await Promise.race([end, pause(3000)]);
      if (fate === 0) await reopen();
      if (fate === 1) await leave();
      if (fate > 0) await end;
      readToasts();
    };

    const ACTS = {
      trade: async () => {
        const [road, symbol, index] = pick(STARTS);
        const isHidden = !index && road !== 'swap' && symbol !== 'xrp' && random(3) === 0;
        log.push(`${road} ${symbol} ${index ?? 0}${isHidden ? ' of the hidden wallet' : ''}`);
        await selectWallet((isHidden ? hidden : standard).state!);
        await follow(trader.roads[road](trader.account(symbol, index)));
      },
      takeUp: async () => {
        const { trades } = trader.getState().wallet.coinmarket;
        if (trades.length) await follow(takeUp(pick(trades)));
      },
      reopen,
    };
    const takeUp = async (trade: CoinmarketTrade) => {
      const { accounts } = trader.getState().wallet;
      const account = accounts.find(({ descriptor }) => descriptor === trade.account.descriptor)!;
      log.push(`takes up ${trade.tradeType} ${trade.key} in ${trade.data.status}`);
      await selectWallet(account.deviceState);
      await trader.takeUp(trade, account);
    };
    const serve = (coin: string) =>
      world.chain.serve(coin + pick(['', '.2']), pick([{}, { ms: 800 }, { behind: 3 }]));

    for (let step = 0; step < STEPS; step++) {
      const manners = pick(MANNERS);
      await world.partner.behave(manners);
      // An order is paid when nobody answers whether it has expired.
      if (random(2) && !manners.expires) {
        const fault = pick(['reset', 'lost', 'junk', 'error', 'late'] as const);
        await world.services.fault({ path: `/api/${pick(REQUESTS)}`, fault, ms: 1500 });
      }
      const coin = pick(COINS);
      await serve(coin);
      const method = coin === 'xrp' ? 'submit' : 'sendTransaction';
      if (random(3) === 0)
        await world.chain.control(coin, 'fault', {
          fault: pick(['close', 'lost', 'refuse']),
          method,
          times: 1 + random(3),
        });
      await pick([ACTS.trade, ACTS.trade, ACTS.trade, ACTS.takeUp, ACTS.reopen])();
      if (random(2)) await world.mine(pick(COINS));
      await world.services.heal();
    }

    log.push('settles');
    await world.partner.behave({});
    for (const coin of COINS)
      for (const server of [coin, `${coin}.2`]) await world.chain.control(server, 'heal');
    // Right after a start no estimate is known yet, and a payment at the usual price of old waits for a cheap block.
    await world.chain.control('eth', 'fee', '1000000000');
    const refresh = async () => {
      for (const coin of COINS) await world.mine(coin);
      for (const account of trader.getState().wallet.accounts)
        if (!account.empty) await trader.dispatch(refreshAccount(account));
      readToasts();
    };
    await refresh();
    elapsed += 10 * MINUTE;
    await refresh();

    const faults: string[] = [];
    const findOpen = () =>
      trader
        .getState()
        .wallet.coinmarket.trades.filter(
          (trade) =>
            trade.needsConfirmation ||
            (trade.tradeType !== 'spend' && !isFinalStatus(trade.tradeType, trade.data.status)),
        );
    for (let round = 0; round < 8; round++) {
      for (const trade of findOpen())
        await takeUp(trade).catch((error: Error) => log.push(`  ${error.message.slice(0, 300)}`));
      await refresh();
    }
    for (const { tradeType, key, data } of findOpen())
      faults.push(`${tradeType} ${key} stays in ${data.status}`);

    const { trades } = trader.getState().wallet.coinmarket;
    const orders = await world.partner.orders();
    const own = new Set(
      trader
        .getState()
        .wallet.accounts.flatMap(({ descriptor, addresses }) => [
          descriptor,
          ...[...(addresses?.used ?? []), ...(addresses?.unused ?? [])].map(({ address }) => address),
        ]),
    );
    for (const { id, kind, status, deposit, payout, payments } of orders) {
      const { txid, data } = trades.find(({ key }) => key === id) ?? {};
      if (txid && status !== 'SUCCESS') faults.push(`${kind} ${id} is paid, but in ${status}`);
      if (payout && !own.has(payout.address)) faults.push(`${kind} ${id} pays ${payout.address}`);
      // All swaps are paid to one contract.
      if (!deposit || kind === 'swap') continue;
      // A voucher's price is the partner's word, which may be rounded.
      const amount = toUnits(data?.cryptoAmount ?? deposit.amount, deposit.ticker);
      const expected = txid ? [`${amount} in ${txid}`] : [];
      const found = payments.map((payment) => `${payment.amount} in ${payment.txid}`);
      if (`${found}` !== `${expected}`)
        faults.push(`${kind} ${id} should have got ${expected}, not ${found}`);
    }
    const swaps = orders.flatMap(({ kind, payments }) =>
      kind === 'swap' ? payments.map(({ txid }) => txid) : [],
    );
    const sent = trades.flatMap(({ txid, data }) => (txid && data.receiveTxHash) || []);
    if (`${[...new Set(swaps)].sort()}` !== `${sent.sort()}`) faults.push(`Swaps: ${swaps}, not ${sent}`);
    expect(faults, log.join('\n')).toEqual([]);
    if (process.env.SEEDS) console.info(log.join('\n'));
  },
);
