import { Refusal } from './chain.ts';

export const FAULTS = ['silence', 'error', 'coin', 'reset', 'close', 'junk', 'refuse'] as const;
export type FaultName = (typeof FAULTS)[number];

interface Fault {
  fault: FaultName;
  method?: string;
  times: number;
}

/** The faults that wait for their request. */
export class Faults {
  #list: Fault[] = [];

  add(body: unknown): void {
    const { fault, method, times = 1 } = (body ?? {}) as Partial<Fault>;
    if (!fault || !FAULTS.includes(fault)) throw new Refusal(`"fault" must be one of ${FAULTS.join(', ')}.`);
    if (method !== undefined && typeof method !== 'string') throw new Refusal('"method" must be a text.');
    if (!Number.isInteger(times) || times < 1) throw new Refusal('"times" must be a whole number above 0.');
    this.#list.push({ fault, method, times });
  }

  #take(fits: (fault: Fault) => boolean): FaultName | undefined {
    const found = this.#list.find(fits);
    if (!found) return undefined;
    found.times--;
    this.#list = this.#list.filter(({ times }) => times > 0);
    return found.fault;
  }

  /** Whether the next connection is refused. */
  refuses(): boolean {
    return this.#take(({ fault }) => fault === 'refuse') !== undefined;
  }

  /** What strikes a request; another coin's name only strikes where one is given. */
  strike(method: string, informs: boolean): FaultName | undefined {
    return this.#take(
      (fault) =>
        fault.fault !== 'refuse' &&
        (fault.fault !== 'coin' || informs) &&
        (fault.method === undefined || fault.method === method),
    );
  }
}
