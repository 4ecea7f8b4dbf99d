import {
  type BitcoinCoinInfo,
  BLOCKCHAIN,
  type BrenikConnectClient,
  DEVICE,
  type DeviceMessageObject,
  type MethodResult,
  type RequestedOutput,
  type Response,
  TRANSPORT,
  UI,
} from '@orvel/connect';
import { formatAmount } from './amounts.ts';
import { describeProblem, isServerLost, type Problem } from './describeProblem.ts';

export const COIN = 'regtest';
const SERVER = 'http://127.0.0.1:19121/regtest';
const RETRY_AFTER = 2000;

const ACCOUNTS = [
  { name: 'Native segwit', path: "m/84'/1'/0'" },
  { name: 'Taproot', path: "m/86'/1'/0'" },
  { name: 'Segwit', path: "m/49'/1'/0'" },
  { name: 'Legacy', path: "m/44'/1'/0'" },
];

type AccountInfo = Extract<MethodResult<'getAccountInfo'>, { descriptor: string }>;
export type Account = AccountInfo & { name: string; path: string };
export type ConnectedDevice = Extract<DeviceMessageObject, { type: 'acquired' }>;

export type Composed = Extract<MethodResult<'composeTransaction'>, unknown[]>[number];
export type Payment = Extract<Composed, { type: 'final' }>;

/** What is to be paid; without an amount it is everything, and the receiver may still be missing. */
export interface PaymentRequest {
  address: string;
  amount?: string;
}

/** What the person has to do before the running task goes on. */
export type Question = { type: 'pin'; isRepeated: boolean } | { type: 'passphrase' } | { type: 'device' };
export type Task = 'open' | 'receive' | 'pay';

export interface Session {
  transport: 'starting' | 'ready' | 'missing';
  server: 'starting' | 'ready' | 'missing';
  blockHeight?: number;
  /** The last one is used: the one that was plugged in or chosen last. */
  devices: DeviceMessageObject[];
  /** Stays while its device is away. */
  wallet?: { deviceId: string | null; state?: string; accounts: Account[] };
  task?: Task;
  question?: Question;
  problem?: Problem;
}

class Failure extends Error {
  readonly code?: string;
  constructor({ error, code }: { error: string; code?: string }) {
    super(error);
    this.code = code;
  }
}

const succeed = async <Result>(call: Promise<Response<Result>>): Promise<Result> => {
  const response = await call;
  if (!response.success) throw new Failure(response.payload);
  return response.payload;
};

const toOutput = ({ address, amount }: PaymentRequest): RequestedOutput => {
  if (amount) return address ? { address, amount } : { type: 'noaddress', amount };
  return address ? { type: 'send-max', address } : { type: 'send-max-noaddress' };
};

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Everything that the start page knows, and all that it can do with a device and the local chain. */
export const createSession = (connect: BrenikConnectClient) => {
  let session: Session = { transport: 'starting', server: 'starting', devices: [] };
  const listeners = new Set<() => void>();
  /** Each opened wallet gets a number of its own, so that the device asks for its passphrase. */
  let instance = 0;
  let isInvalidPin = false;
  let isReaching = false;
  let noticeServer = () => {};
  let isOutdated = false;
  let reading: Promise<void> | undefined;

  const change = (changes: Partial<Session>) => {
    session = { ...session, ...changes };
    for (const listener of listeners) listener();
  };

  /** The wallet's device, when it is there. */
  const findDevice = () => getWalletDevice(session);

  const readAccounts = async () => {
    const { wallet } = session;
    if (!wallet) return;
    const bundle = wallet.accounts.map(({ descriptor }) => ({
      coin: COIN,
      descriptor,
      details: 'txs' as const,
    }));
    const response = await connect.getAccountInfo({ bundle });
    // A wallet that isn't whole would show a wrong balance. The server's own events tell why it failed.
    if (!response.success || response.payload.includes(null) || session.wallet !== wallet) return;
    const accounts = wallet.accounts.map((old, index) => ({ ...old, ...response.payload[index] }));
    change({ wallet: { ...wallet, accounts } });
  };

  /** Reads the accounts, and once more when something has happened in the meantime. */
  const refresh = () => {
    isOutdated = true;
    reading ??= (async () => {
      while (isOutdated) {
        isOutdated = false;
        await readAccounts();
      }
      reading = undefined;
    })();
    return reading;
  };

  /** Connects to the chain server, for as long as it takes, and hears from then on what happens there. */
  const reachServer = async () => {
    if (isReaching) return;
    isReaching = true;
    for (;;) {
      const accounts = (session.wallet?.accounts ?? []).map(({ descriptor, addresses }) => ({
        descriptor,
        addresses,
      }));
      const { success } = await connect.blockchainSubscribe({ coin: COIN, accounts });
      if (success) break;
      change({ server: 'missing' });
      // Another call may reach it first, and the blocks from then on would be missed.
      const isReached = new Promise<void>((resolve) => {
        noticeServer = resolve;
      });
      await Promise.race([isReached, pause(RETRY_AFTER)]);
    }
    isReaching = false;
    change({ server: 'ready' });
    await refresh();
  };

  /** Runs one task on the device; what ends it early is shown. */
  const run = async <Result>(task: Task, work: () => Promise<Result>): Promise<Result | undefined> => {
    change({ task, problem: undefined });
    try {
      return await work();
    } catch (error) {
      const { message, code } = error as Failure;
      const problem = describeProblem({ error: message, code });
      const isUncertain = task === 'pay' && isServerLost(code);
      change({
        problem: isUncertain
          ? {
              text: 'The chain server was lost while the payment was sent.',
              advice: 'It may have arrived: look at the transactions before you pay again.',
            }
          : problem && task === 'pay'
            ? { ...problem, text: `${problem.text} Nothing was sent.` }
            : problem,
      });
    } finally {
      change({ task: undefined, question: undefined });
    }
  };

  const listen = () => {
    const setDevice = (report: DeviceMessageObject) => {
      const others = session.devices.filter(({ path }) => path !== report.path);
      change({ devices: [...others, report] });
    };
    const updateDevice = (report: DeviceMessageObject) =>
      change({ devices: session.devices.map((device) => (device.path === report.path ? report : device)) });

    connect.on(TRANSPORT.START, () => change({ transport: 'ready' }));
    connect.on(TRANSPORT.ERROR, () => change({ transport: 'missing' }));
    connect.on(DEVICE.CONNECT, setDevice);
    connect.on(DEVICE.CONNECT_UNACQUIRED, setDevice);
    connect.on(DEVICE.CHANGED, updateDevice);
    connect.on(DEVICE.DISCONNECT, ({ path }) =>
      change({ devices: session.devices.filter((device) => device.path !== path) }),
    );

    connect.on(BLOCKCHAIN.CONNECT, ({ blockHeight }) => {
      change({ blockHeight });
      noticeServer();
    });
    connect.on(BLOCKCHAIN.BLOCK, ({ blockHeight }) => {
      change({ blockHeight });
      void refresh();
    });
    connect.on(BLOCKCHAIN.NOTIFICATION, () => void refresh());
    connect.on(BLOCKCHAIN.ERROR, () => {
      change({ server: 'missing' });
      void reachServer();
    });

    const ask = (question: Question) => () => change({ question });
    connect.on(UI.INVALID_PIN, () => {
      isInvalidPin = true;
    });
    connect.on(UI.REQUEST_PIN, () => {
      change({ question: { type: 'pin', isRepeated: isInvalidPin } });
      isInvalidPin = false;
    });
    connect.on(UI.REQUEST_PASSPHRASE, ask({ type: 'passphrase' }));
    connect.on(UI.REQUEST_PASSPHRASE_ON_DEVICE, ask({ type: 'device' }));
    connect.on(UI.REQUEST_BUTTON, ask({ type: 'device' }));
  };

  const answer = (type: string, payload: unknown) => {
    change({ question: undefined });
    connect.uiResponse({ type, payload });
  };

  return {
    get: () => session,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },

    start: async () => {
      listen();
      try {
        await connect.init({
          manifest: { email: 'support@vexlon.example', appUrl: '@orvel/app' },
          popup: false,
          webusb: false,
          transportReconnect: true,
          pendingTransportEvent: true,
        });
      } catch (error) {
        const text = `The page can’t load its device part: ${(error as Error).message}.`;
        change({ problem: { text, advice: 'Close the window and start the program again.' } });
        return;
      }
      await connect.blockchainSetCustomBackend({ coin: COIN, veskar: { type: 'tallymoor', url: [SERVER] } });
      await reachServer();
    },

    openWallet: ({ path, id }: ConnectedDevice) =>
      run('open', async () => {
        instance += 1;
        const { state } = await succeed(connect.getDeviceState({ device: { path, instance, state: null } }));
        const accounts: Account[] = [];
        for (const account of ACCOUNTS) {
          const device = { path, instance, state };
          const params = { coin: COIN, path: account.path, details: 'txs' as const, device };
          accounts.push({ ...(await succeed(connect.getAccountInfo(params))), ...account });
        }
        change({ wallet: { deviceId: id, state, accounts } });
        await reachServer();
      }),

    chooseDevice: (chosen: DeviceMessageObject) =>
      change({ devices: [...session.devices.filter((device) => device !== chosen), chosen] }),

    /** Takes a device from the program that holds it. */
    takeDevice: ({ path }: DeviceMessageObject) =>
      run('open', () => succeed(connect.getFeatures({ device: { path } }))),

    closeWallet: () => change({ wallet: undefined, problem: undefined }),

    /** Shows an address on the device; true when the person has confirmed it there. */
    confirmAddress: ({ address, path }: { address: string; path: string }) =>
      run('receive', async () => {
        const device = { path: findDevice()?.path, instance, state: session.wallet?.state };
        await succeed(connect.getAddress({ coin: COIN, path, address, device }));
        return true;
      }),

    /** Makes a payment out of an account's coins, without the device; an error says why it can't be made. */
    compose: async ({ path, addresses, utxo }: Account, request: PaymentRequest): Promise<Composed> => {
      try {
        const { dustLimit } = (await succeed(connect.getCoinInfo({ coin: COIN }))) as BitcoinCoinInfo;
        if (request.amount && BigInt(request.amount) < dustLimit) {
          const least = formatAmount(String(dustLimit));
          return { type: 'error', error: `The network carries no payment below ${least} REGTEST.` };
        }
        const { levels } = await succeed(
          connect.blockchainEstimateFee({ coin: COIN, request: { feeLevels: 'smart' } }),
        );
        const [composed] = await succeed(
          connect.composeTransaction({
            coin: COIN,
            outputs: [toOutput(request)],
            account: { path, addresses: addresses!, utxo: utxo! },
            feeLevels: [{ feePerUnit: levels[0]!.feePerUnit }],
          }),
        );
        return composed!;
      } catch (error) {
        return { type: 'error', error: (error as Failure).message };
      }
    },

    /** Has the device sign a payment and sends it; gives its id. */
    pay: ({ transaction: { inputs, outputs } }: Payment) =>
      run('pay', async () => {
        const device = { path: findDevice()?.path, instance, state: session.wallet?.state };
        const { txid } = await succeed(
          connect.signTransaction({ coin: COIN, inputs, outputs, device, push: true }),
        );
        await refresh();
        return txid;
      }),

    answerPin: (positions: string) => answer(UI.RECEIVE_PIN, positions),
    answerPassphrase: (value: string) => answer(UI.RECEIVE_PASSPHRASE, { value, save: true }),
    cancel: () => connect.cancel(),
    dismissProblem: () => change({ problem: undefined }),
  };
};

export type SessionActions = ReturnType<typeof createSession>;

/** The device that the wallet was opened with, when it is there. */
export const getWalletDevice = ({ devices, wallet }: Session): ConnectedDevice | undefined =>
  devices.find(
    (device): device is ConnectedDevice => device.type === 'acquired' && device.id === wallet?.deviceId,
  );
