import { askProgram } from '../askProgram.ts';
import type { ChainState } from '../chain/chain.ts';
import { coins } from '../chain/coins.ts';
import { controlChain, type StartedChain } from '../chain/startChain.ts';
import type { ServiceFault } from '../services/faults.ts';
import { controlPartner, type PartnerControl } from '../services/partner/controlPartner.ts';
import type { ServiceName } from '../services/SERVICES.ts';
import type { LoggedRequest } from '../services/server.ts';
import { startProgram } from '../startProgram.ts';
import type { SceneName } from './scenes.ts';

export interface WorldOptions {
  scene?: SceneName;
  /** 0 takes a free port. */
  port?: number;
  servicesPort?: number;
}

export interface StartedServices {
  url: string;
  port: number;
  /** The requests so far whose path begins so, oldest first. */
  requests(path?: string): Promise<LoggedRequest[]>;
  fault(fault: ServiceFault): Promise<void>;
  /** Forgets the faults that haven't struck yet. */
  heal(): Promise<void>;
  /** One of a service's own acts. */
  control<Result = unknown>(service: ServiceName, name: string, body?: unknown): Promise<Result>;
}

export interface StartedWorld {
  chain: StartedChain;
  services: StartedServices;
  partner: PartnerControl;
  /** Each coin's server, by its shortcut in lower case. */
  backends: Record<string, string>;
  /** How long the start took. */
  milliseconds: number;
  /** Somebody pays an address, in the smallest unit; the payment waits for a block. */
  pay(coin: keyof typeof GIFTS, address: string, amount?: string): Promise<ChainState>;
  mine(coin: string, blocks?: number): Promise<ChainState>;
  stop(): Promise<void>;
}

export const WORLD_PORTS = { chain: 19121, services: 3330 };

const GIFTS = { btc: '2500000', regtest: '25000000', eth: '250000000000000000', xrp: '250000000' };

/** Each coin's server, by its shortcut in lower case, as the coin data names servers. */
export const localBackends = (port = WORLD_PORTS.chain): Record<string, string> =>
  Object.fromEntries(
    coins.map(({ shortcut, kind }) => {
      const name = shortcut.toLowerCase();
      return [name, `${kind === 'ledger' ? 'ws' : 'http'}://127.0.0.1:${port}/${name}`];
    }),
  );

/** Starts all that the wallet expects of the internet, as one program: the chains with a scene, and the services. */
export async function startWorld({
  scene = 'usual',
  port = WORLD_PORTS.chain,
  servicesPort = WORLD_PORTS.services,
}: WorldOptions = {}): Promise<StartedWorld> {
  const start = performance.now();
  const program = await startProgram<{ servicesPort: number }>(new URL('./main.ts', import.meta.url), [
    `--scene=${scene}`,
    `--port=${port}`,
    `--services-port=${servicesPort}`,
  ]);
  const chain = controlChain(program);
  const url = `http://127.0.0.1:${program.servicesPort}`;
  const control = <Result>(service: string, name: string, body?: unknown) =>
    askProgram<Result>(`${url}/control/${service}/${name}`, { body });
  return {
    chain,
    services: {
      url,
      port: program.servicesPort,
      requests: (path = '/') => control('server', 'requests', path),
      fault: (fault) => control('server', 'fault', fault),
      heal: () => control('server', 'heal'),
      control,
    },
    partner: controlPartner(url, (name, body) => control('partner', name, body)),
    backends: localBackends(chain.port),
    milliseconds: Math.round(performance.now() - start),
    pay: (coin, address, amount = GIFTS[coin]) => chain.control(coin, 'pay', { address, amount }),
    mine: (coin, blocks = 1) => chain.control(coin, 'mine', blocks),
    stop: program.stop,
  };
}
