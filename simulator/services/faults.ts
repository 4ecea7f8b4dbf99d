import { setTimeout as wait } from 'node:timers/promises';
import type { Answer } from './service.ts';

export interface ServiceFault {
  /** The fault strikes requests whose path begins so. */
  path: string;
  fault: FaultName;
  /** How many requests; 1 unless given. */
  times?: number;
  /** For "late". */
  ms?: number;
  /** For "error" and "bareError"; 500 unless given. */
  status?: number;
  /** For "wrong": values by dotted place, such as "trade.destinationAddress". In a list, every entry gets them. */
  set?: Record<string, unknown>;
}

/** No answer means that the connection breaks. */
type Strike = (answer: () => Promise<Answer>, fault: ServiceFault) => Promise<Answer | undefined>;

function put(target: unknown, [name = '', ...rest]: string[], value: unknown): void {
  if (Array.isArray(target)) for (const entry of target) put(entry, [name, ...rest], value);
  else if (typeof target !== 'object' || target === null) return;
  else if (rest.length > 0) put(Reflect.get(target, name), rest, value);
  else Reflect.set(target, name, value);
}

type FaultName = 'late' | 'silence' | 'reset' | 'lost' | 'error' | 'bareError' | 'junk' | 'wrong';

export const FAULTS: Record<FaultName, Strike> = {
  late: async (answer, { ms = 1000 }) => (await Promise.all([answer(), wait(ms)]))[0],
  silence: () => new Promise(() => undefined),
  reset: async () => undefined,
  lost: async (answer) => void (await answer()),
  error: async (_, { status = 500 }) => ({ status, json: { error: 'The server has a fault.' } }),
  bareError: async (_, { status = 500 }) => ({ status, json: {} }),
  junk: async () => ({ headers: { 'content-type': 'text/html' }, body: '<h1>Under maintenance</h1>' }),
  wrong: async (answer, { set = {} }) => {
    const wrong = structuredClone(await answer());
    for (const [place, value] of Object.entries(set)) put(wrong.json, place.split('.'), value);
    return wrong;
  },
};
