import {
  BLOCKCHAIN_EVENT,
  type CoreEventMessage,
  DEVICE_EVENT,
  TRANSPORT_EVENT,
  UI_EVENT,
} from '@orvel/connect';
import { startHost, waitFor } from '@orvel/connect/testing';
// biome-ignore lint/style/noRestrictedImports: part of the tests, which run on the software device
import { SCENE_SEED, type SceneName, startWorld, useWebWorkers } from '@orvel/simulator';
import type { AppAction } from '../actions/AppAction.ts';
import { initBackends } from '../actions/account/initBackends.ts';
import { goto } from '../actions/router/goto.ts';
import { readDatabase } from '../actions/start/startUp.ts';
import type { Services } from '../services/Services.ts';
import { SwapryAPI } from '../services/SwapryAPI.ts';
import type { AppState } from '../state/AppState.ts';
import { createDatabase } from '../storage/createDatabase.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { type AccountType, COIN_NETWORKS, type NetworkSymbol } from '../tables/NETWORKS.ts';
import { getAccountTransactions } from '../utils/account/getAccountTransactions.ts';
import { getDiscoveryForDevice } from '../utils/discovery/getDiscovery.ts';
import { createState, type Patch } from './createState.ts';
import { createTestStore } from './createTestStore.ts';

const ENDED = 'The page has ended';

interface Options {
  /**
   * The name of a database for remembered wallets, which also the page after `reopenWallet` finds. Needs the storage
   * that `useDatabases` gives to Node.
   */
  database?: string;
  scene?: SceneName;
  /** By default it holds the scenes' seed and presses its own buttons. */
  device?: Parameters<typeof startHost>[0];
  networks?: NetworkSymbol[];
  state?: Patch<AppState>;
  services?: Partial<Services>;
}

/** A service as long as its page lives: from then on nothing leaves, and whatever comes back has failed. */
const untilEnd = <Service extends object>(service: Service, isOver: () => boolean, fail: () => unknown) =>
  new Proxy(service, {
    get: (target, name) => {
      const member = Reflect.get(target, name);
      if (typeof member !== 'function') return member;
      return (...args: unknown[]) => {
        if (isOver()) return fail();
        const result = Reflect.apply(member, target, args);
        return result instanceof Promise ? result.then((value) => (isOver() ? fail() : value)) : result;
      };
    },
  });

const startSurroundings = async ({ scene = 'empty', device }: Options) => {
  useWebWorkers();
  const [world, host] = await Promise.all([
    startWorld({ scene, port: 0, servicesPort: 0 }),
    startHost({ seed: SCENE_SEED, ...device }),
  ]);
  for (const { symbol: coin, networkType } of COIN_NETWORKS) {
    const type = networkType === 'ripple' ? 'ripple' : 'tallymoor';
    await host.connect.blockchainSetCustomBackend({ coin, veskar: { type, url: [world.backends[coin]!] } });
  }
  return { world, host };
};

/**
 * The real store over the real core, a software device and the local chains, all on free ports. No page is
 * open yet: `discover()` opens the wallet. The core's backends are global, so a file runs one wallet at a time.
 */
export const startWallet = async (options: Options = {}) =>
  openPage(await startSurroundings(options), options);

async function openPage(surroundings: Awaited<ReturnType<typeof startSurroundings>>, options: Options) {
  const { world, host } = surroundings;
  const { networks = ['btc'], state, services, database } = options;
  let isStopped = false;
  const isOver = () => isStopped;
  const fail = () => ({ success: false, payload: { error: ENDED } });
  const reject = () => Promise.reject(new Error(ENDED));
  /** What the store has asked of the core. */
  // biome-ignore lint/suspicious/noExplicitAny: tests look at any method's parameters
  const calls: { method: string; params: any }[] = [];
  const connect = new Proxy(host.connect, {
    get:
      (client, method: string) =>
      (...args: unknown[]) => {
        calls.push({ method, params: args[0] });
        return Reflect.apply(Reflect.get(client, method), client, args);
      },
  });
  const db = database ? createDatabase(() => {}, database) : undefined;
  const partner = new SwapryAPI(world.services.url);
  const { request } = untilEnd(partner, isOver, reject);
  const first = createState(state);
  const settings = { ...first.wallet.settings, enabledNetworks: networks };
  const store = createTestStore(
    {},
    {
      state: { ...first, wallet: { ...first.wallet, settings } },
      services: {
        connect: untilEnd(connect, isOver, fail),
        partner: Object.assign(partner, { request }),
        db: db && untilEnd(db, isOver, reject),
        ...services,
      },
    },
  );
  const { dispatch, getState } = store;
  if (database) await dispatch(readDatabase());

  const forward = ({ type, payload }: CoreEventMessage) => {
    if (!isStopped) dispatch({ type, payload } as AppAction);
  };
  for (const event of host.events)
    if (event.event === DEVICE_EVENT || event.event === TRANSPORT_EVENT) forward(event);
  for (const stream of [UI_EVENT, DEVICE_EVENT, TRANSPORT_EVENT, BLOCKCHAIN_EVENT]) {
    host.connect.on(stream, forward);
  }
  await dispatch(initBackends());
  if (!getState().orvel.loaded) dispatch({ type: '@orvel/ready' });

  /** Waits until the state gives something. */
  const until = <Found>(look: (state: AppState) => Found, limit?: number) =>
    waitFor(() => look(getState()), String(look), limit);
  await until(({ orvel }) => orvel.device);

  const account = (symbol: NetworkSymbol, index = 0, type: AccountType = 'normal') =>
    getState().wallet.accounts.find(
      (known) =>
        known.deviceState === getState().orvel.device?.state &&
        known.symbol === symbol &&
        known.index === index &&
        known.accountType === type,
    )!;

  const end = () => {
    isStopped = true;
    for (const { reconnection } of Object.values(getState().wallet.blockchain))
      clearTimeout(reconnection?.id);
  };

  return {
    ...store,
    calls,
    world,
    /** The device, the daemon, and the core's client and events. */
    host,
    until,
    account,
    transactions: (...name: Parameters<typeof account>) =>
      getAccountTransactions(getState().wallet.transactions.transactions, account(...name)),
    /** Opens an account's page and waits for all accounts. */
    discover: async (symbol = networks[0], accountIndex = 0) => {
      await dispatch(goto('wallet-index', { symbol, accountIndex }));
      // All networks take a busy machine more than the usual limit.
      await until((now) => getDiscoveryForDevice(now)?.status === DiscoveryStatus.COMPLETED, 75_000);
    },
    options,
    end,
    stop: async () => {
      end();
      await host.stop();
      await world.stop();
    },
  };
}

export type StartedWallet = Awaited<ReturnType<typeof openPage>>;

/** Ends the page in the middle of all that it does, with its lines to the servers, and opens the next one. */
export const reopenWallet = async (wallet: StartedWallet): Promise<StartedWallet> => {
  const { end, host, options } = wallet;
  end();
  for (const coin of options.networks ?? []) await host.connect.blockchainDisconnect({ coin });
  return openPage(wallet, options);
};
