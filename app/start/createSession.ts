/*
 * Keeps the state of the start page in one session object and offers the actions that change it.
 * Events from connect and the steps of a task both go through change, which replaces the object
 * and tells the listeners. Tasks that need the device go through run, which marks them as running
 * and turns errors into a problem to show. The listeners for events are in place before start
 * calls init, so nothing it reports is missed. Once start has run, watchChain keeps the
 * subscription to the chain alive and refresh rereads the open wallet.
 */
import type { BrenikConnectClient, DeviceMessageObject, MethodResult, Response } from '@orvel/connect';
import { BLOCKCHAIN, DEVICE, TRANSPORT, UI } from '@orvel/connect';
import { describeProblem, WRONG_ADDRESS } from './describeProblem.ts';

const coin = 'regtest';
const SERVER = 'http://127.0.0.1:19121/regtest';
const RETRY_AFTER = 2000;
/**
 * The purpose is the first step of an account's path, such as m/84'/1'/0'. The order here is the
 * order in which accounts are read and listed.
 */
const PURPOSES = { 'Native segwit': 84, Taproot: 86, Segwit: 49, Legacy: 44 };

type AccountInfo = Extract<MethodResult<'getAccountInfo'>, { descriptor: string }>;
export type Account = AccountInfo & { name: string; path: string };
export type Actions = ReturnType<typeof createSession>;

export interface Session {
  transport: 'starting' | 'ready' | 'missing';
  server: 'starting' | 'ready' | 'missing';
  blockHeight?: number;
  /** The one that was plugged in last is used. */
  devices: DeviceMessageObject[];
  /** Stays while its device is away. */
  wallet?: { instance: number; state?: string; accounts: Account[] };
  task?: 'open' | 'receive' | 'pay';
  /** What the person has to do before the task goes on. */
  question?: 'pin' | 'pinAgain' | 'passphrase' | 'device';
  problem?: string;
}

/**
 * Turns an unsuccessful response into an exception, so that a task stops at its first failing
 * call. The code is kept on the error because describeProblem looks there before it goes by the
 * text.
 */
const succeed = async <Result>(call: Promise<Response<Result>>): Promise<Result> => {
  const response = await call;
  if (response.success) return response.payload;
  throw Object.assign(new Error(response.payload.error), { code: response.payload.code });
};

/** Everything that the start page knows, and all that it can do with a device and the local chain. */
export const createSession = (connect: BrenikConnectClient) => {
  let session: Session = { transport: 'starting', server: 'starting', devices: [] };
  const listeners = new Set<() => void>();
  let openedWallets = 0;
  // Numbers the readings of the wallet, so that refresh can tell whether its answer is still the
  // latest.
  let readings = 0;
  let isPinWrong = false;
  let retry: ReturnType<typeof setTimeout> | undefined;

  // Always makes a new object: get hands it out as a snapshot, and a change made in place would go
  // unnoticed.
  const change = (changes: Partial<Session>) => {
    session = { ...session, ...changes };
    for (const listener of listeners) listener();
  };

  // The path is looked up at each call, because it belongs to the device that is plugged in now,
  // while instance and state belong to the wallet.
  const getDevice = ({ instance, state }: { instance?: number; state?: string | null } = {}) => ({
    path: session.devices.at(-1)?.path,
    instance,
    state,
  });

  const refresh = async () => {
    const { wallet } = session;
    if (!wallet) return;
    // If a block arrives while reading 1 is under way, reading 2 starts; the answer to reading 1
    // then finds 1 !== 2 and is dropped. The same happens when the wallet was closed or replaced
    // in the meantime.
    const reading = ++readings;
    const bundle = wallet.accounts.map(({ descriptor }) => ({ coin, descriptor, details: 'txs' as const }));
    const { success, payload } = await connect.getAccountInfo({ bundle });
    // An answer that is overtaken or not whole would show a wrong balance.
    if (!success || payload.includes(null) || reading !== readings || wallet !== session.wallet) return;
    // Answers are matched to accounts by position, as the bundle was built in the same order.
    // Spreading over the old account keeps its name.
    change({ wallet: { ...wallet, accounts: wallet.accounts.map((old, i) => ({ ...old, ...payload[i] })) } });
  };

  const watchChain = async () => {
    // Before a wallet is open the list is empty and only the chain itself is watched. That is why
    // openWallet calls this again once it has accounts.
    const accounts = session.wallet?.accounts.map(({ descriptor, addresses }) => ({ descriptor, addresses }));
    const { success } = await connect.blockchainSubscribe({ coin, accounts: accounts ?? [] });
    if (!success) return missServer();
    change({ server: 'ready' });
    await refresh();
  };

  const missServer = () => {
    change({ server: 'missing' });
    // A failed subscription and an error event can both lead here; clearing the old timer leaves
    // one retry pending, 2 seconds after the latest failure.
    clearTimeout(retry);
    retry = setTimeout(() => void watchChain(), RETRY_AFTER);
  };

  /** Runs one task on the device; what ends it early is shown. */
  const run = async <Result>(task: Session['task'], work: () => Promise<Result>) => {
    // A wrong PIN in an earlier task must not make the first question of this one look like a
    // repeat.
    isPinWrong = false;
    change({ task, problem: undefined });
    try {
      return await work();
    } catch (error) {
      // A problem without a text, such as a task the person cancelled, leaves the page without a
      // message. The caller gets undefined in either case.
      change({ problem: describeProblem(error as Error, task === 'pay') });
    } finally {
      change({ task: undefined, question: undefined });
    }
  };

  const others = ({ path }: DeviceMessageObject) => session.devices.filter((device) => device.path !== path);
  // A device that is already known moves to the end, which makes it the one in use.
  // DEVICE.CHANGED, in contrast, replaces it in place and leaves the order alone.
  const addDevice = (device: DeviceMessageObject) => change({ devices: [...others(device), device] });
  connect.on(TRANSPORT.START, () => change({ transport: 'ready' }));
  connect.on(TRANSPORT.ERROR, () => change({ transport: 'missing' }));
  connect.on(DEVICE.CONNECT, addDevice);
  connect.on(DEVICE.CONNECT_UNACQUIRED, addDevice);
  connect.on(DEVICE.DISCONNECT, (device) => change({ devices: others(device) }));
  connect.on(DEVICE.CHANGED, (now) =>
    change({ devices: session.devices.map((old) => (old.path === now.path ? now : old)) }),
  );
  connect.on(BLOCKCHAIN.CONNECT, ({ blockHeight }) => {
    change({ blockHeight });
    // Another call may have reached the server, and the blocks until the next try would be missed.
    if (session.server === 'missing') void watchChain();
  });
  connect.on(BLOCKCHAIN.BLOCK, ({ blockHeight }) => {
    change({ blockHeight });
    void refresh();
  });
  connect.on(BLOCKCHAIN.NOTIFICATION, () => void refresh());
  connect.on(BLOCKCHAIN.ERROR, missServer);
  connect.on(UI.INVALID_PIN, () => {
    isPinWrong = true;
  });
  // Relies on INVALID_PIN arriving before the next request for a PIN.
  connect.on(UI.REQUEST_PIN, () => change({ question: isPinWrong ? 'pinAgain' : 'pin' }));
  connect.on(UI.REQUEST_PASSPHRASE, () => change({ question: 'passphrase' }));
  connect.on(UI.REQUEST_PASSPHRASE_ON_DEVICE, () => change({ question: 'device' }));
  connect.on(UI.REQUEST_BUTTON, () => change({ question: 'device' }));

  const answer = (type: string, payload: unknown) => {
    // The question goes before the answer is sent, so that a follow-up question raised by the
    // answer isn't wiped out.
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
      const manifest = { email: 'support@vexlon.example', appUrl: '@orvel/app' };
      try {
        await connect.init({ manifest, popup: false, webusb: false, transportReconnect: true });
      } catch (error) {
        return change({ problem: `The page can’t start: ${(error as Error).message}. Open it again.` });
      }
      // Has to come after init and before the first subscription, which would otherwise not go to
      // the local server.
      await connect.blockchainSetCustomBackend({ coin, veskar: { type: 'tallymoor', url: [SERVER] } });
      await watchChain();
    },

    openWallet: () =>
      run('open', async () => {
        // A number of its own makes the device ask for the passphrase.
        const device = getDevice({ instance: ++openedWallets, state: null });
        // The state identifies the wallet that the passphrase has opened. It goes along with every
        // later call for this wallet, so that a different passphrase or device ends in an error
        // instead of another wallet's data.
        const { state } = await succeed(connect.getDeviceState({ device }));
        const accounts: Account[] = [];
        for (const [name, purpose] of Object.entries(PURPOSES)) {
          const path = `m/${purpose}'/1'/0'`;
          const call = connect.getAccountInfo({ coin, path, details: 'txs', device: { ...device, state } });
          accounts.push({ ...(await succeed(call)), name, path });
        }
        // Set only when all the accounts have been read; a failure on the way leaves the session
        // without a half-read wallet.
        change({ wallet: { instance: openedWallets, state, accounts } });
        await watchChain();
      }),

    confirmAddress: ({ address, path }: { address: string; path: string }) =>
      run('receive', () =>
        succeed(connect.getAddress({ coin, path, address, device: getDevice(session.wallet) })),
      ),

    /** Composes a payment, has the device show and sign it, and sends it. */
    pay: ({ path, addresses, utxo }: Account, output: { address: string; amount: string }) =>
      run('pay', async () => {
        const fees = await succeed(connect.blockchainEstimateFee({ coin, request: { feeLevels: 'smart' } }));
        const feeLevels = [{ feePerUnit: fees.levels[0]!.feePerUnit }];
        const account = { path, addresses: addresses!, utxo: utxo! };
        const [draft] = await succeed(
          connect.composeTransaction({ coin, outputs: [output], account, feeLevels }),
        );
        // Only a final draft has a transaction to sign. An error carries its own text, such as
        // NOT-ENOUGH-FUNDS; any other draft is reported as a wrong address. These errors have no
        // code, so describeProblem finds them by text.
        if (draft?.type !== 'final') throw new Error(draft?.type === 'error' ? draft.error : WRONG_ADDRESS);
        const { inputs, outputs } = draft.transaction;
        const device = getDevice(session.wallet);
        const { txid } = await succeed(
          connect.signTransaction({ coin, inputs, outputs, device, push: true }),
        );
        // Still part of the task, so the form stays blocked until the new balance has been asked
        // for.
        await refresh();
        return { txid, amount: output.amount, fee: draft.fee };
      }),

    // Doesn't involve the device. A reading still under way is dropped by refresh, since its
    // wallet is no longer the session's.
    closeWallet: () => change({ wallet: undefined, problem: undefined }),
    answerPin: (places: string) => answer(UI.RECEIVE_PIN, places),
    answerPassphrase: (value: string) => answer(UI.RECEIVE_PASSPHRASE, { value, save: true }),
    cancel: () => connect.cancel(),
  };
};
