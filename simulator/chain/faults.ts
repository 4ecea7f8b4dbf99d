import { Refusal } from './chain.ts';

/**
 * After "lost" the request is done, but the connection ends in place of the answer. "delay" takes `ms`. "alter" puts
 * `value` in the place of the answer's `field`, such as "data.tokens.0.decimals" or, for each of a list,
 * "data.tokens.*.decimals"; without a value the field is absent. What a server does all the time is a habit of `ChainServer`.
 */
export const FAULTS = [
  'silence',
  'error',
  'coin',
  'reset',
  'close',
  'junk',
  'refuse',
  'lost',
  'delay',
  'alter',
] as const;
export type FaultName = (typeof FAULTS)[number];

interface Fault {
  fault: FaultName;
  method?: string;
  times: number;
  ms: number;
  field: string;
  value?: unknown;
}

/** The answer with another value in one of its fields; as it is when it has no such place. */
export const alter = <Answer>(answer: Answer, [name, ...rest]: string[], value: unknown): Answer => {
  if (typeof answer !== 'object' || answer === null || !name) return answer;
  if (name === '*')
    return Array.isArray(answer) ? (answer.map((entry) => alter(entry, rest, value)) as Answer) : answer;
  const old = (answer as Record<string, unknown>)[name];
  const other = rest.length ? alter(old, rest, value) : value;
  return (
    Array.isArray(answer) ? Object.assign([...answer], { [name]: other }) : { ...answer, [name]: other }
  ) as Answer;
};

/** The faults that wait for their request. */
export class Faults {
  #list: Fault[] = [];

  add(body: unknown): void {
    const { fault, method, times = 1, ms = 1000, field = '', value } = (body ?? {}) as Partial<Fault>;
    if (!fault || !FAULTS.includes(fault)) throw new Refusal(`"fault" must be one of ${FAULTS.join(', ')}.`);
    if (method !== undefined && typeof method !== 'string') throw new Refusal('"method" must be a text.');
    if (!Number.isInteger(times) || times < 1) throw new Refusal('"times" must be a whole number above 0.');
    if (!(ms >= 0)) throw new Refusal('"ms" must be a number of milliseconds.');
    if (fault === 'alter' && (typeof field !== 'string' || !field))
      throw new Refusal('"field" must be a text.');
    this.#list.push({ fault, method, times, ms, field, value });
  }

  /** Forgets those that haven't struck yet. */
  clear(): void {
    this.#list = [];
  }

  #take(fits: (fault: Fault) => boolean): Fault | undefined {
    const found = this.#list.find(fits);
    if (!found) return undefined;
    found.times--;
    this.#list = this.#list.filter(({ times }) => times > 0);
    return found;
  }

  /** Whether the next connection is refused. */
  refuses(): boolean {
    return this.#take(({ fault }) => fault === 'refuse') !== undefined;
  }

  /** What strikes a request; another coin's name only strikes where one is given. */
  strike(method: string, informs: boolean): Fault | undefined {
    return this.#take(
      (fault) =>
        fault.fault !== 'refuse' &&
        (fault.fault !== 'coin' || informs) &&
        (fault.method === undefined || fault.method === method),
    );
  }
}
