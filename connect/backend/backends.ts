import { ERRORS } from '../constants/index.ts';
import type { AnyCoinInfo } from '../data/index.ts';
import { Blockchain, type PostMessage } from './Blockchain.ts';

type Backend = NonNullable<AnyCoinInfo['veskar']>;

/** The live backends, at most one for each coin. */
let backendInstances: Blockchain[] = [];

/** By shortcut: the server that worked last. */
const preferredServers = new Map<string, string>();

/** By shortcut: the coin with the servers that the user has given it. */
const customBackends = new Map<string, AnyCoinInfo>();

/** By shortcut: the server that dropped the coin's last line. It may be down: the others are tried first. */
const lostServers = new Map<string, string>();

export const findBackend = (name: string): Blockchain | undefined =>
  backendInstances.find(({ coinInfo }) => coinInfo.name === name);

/** Without servers, the coin has its own again. */
export const setCustomBackend = (coinInfo: AnyCoinInfo, veskar?: Backend): void => {
  preferredServers.delete(coinInfo.shortcut);
  if (veskar?.url?.length) customBackends.set(coinInfo.shortcut, { ...coinInfo, veskar });
  else customBackends.delete(coinInfo.shortcut);
};

export const isBackendSupported = (coinInfo: AnyCoinInfo): void => {
  const { veskar } = customBackends.get(coinInfo.shortcut) ?? coinInfo;
  if (!veskar) throw ERRORS.TypedError('Backend_NotSupported');
};

/** The coin's backend, connected to a server that has proved right. */
export const initBlockchain = async (
  coinInfo: AnyCoinInfo,
  postMessage: PostMessage,
): Promise<Blockchain> => {
  const { name, shortcut } = coinInfo;
  const live = findBackend(name);
  if (live) return live;

  const custom = customBackends.get(shortcut);
  const backend = new Blockchain({
    coinInfo: custom ?? coinInfo,
    postMessage,
    prefer: preferredServers.get(shortcut),
    avoid: lostServers.get(shortcut),
    onEnd: (ended) => {
      backendInstances = backendInstances.filter((other) => other !== ended);
      const url = ended.coinInfo.veskar!.url[0]!;
      if (!ended.wasLost || preferredServers.get(shortcut) !== url) return;
      preferredServers.delete(shortcut);
      lostServers.set(shortcut, url);
    },
  });
  backendInstances.push(backend);
  try {
    await backend.init();
  } catch (error) {
    preferredServers.delete(shortcut);
    throw error;
  }
  // Unless the user has chosen other servers in the meantime.
  if (customBackends.get(shortcut) === custom)
    preferredServers.set(shortcut, backend.coinInfo.veskar!.url[0]!);
  return backend;
};

export const dispose = (): void => {
  for (const backend of backendInstances) backend.disconnect();
};
