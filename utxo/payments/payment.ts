import type { Bytes } from '../bytes.ts';
import type { Network } from '../networks.ts';

/** One output in all the forms that follow from what was given; a field that doesn't follow is absent. */
export interface Payment {
  name: string;
  network: Network;
  address?: string;
  /** Hash of a key or script; for taproot the tweaked key. */
  hash?: Bytes;
  output?: Bytes;
  pubkey?: Bytes;
  /** Pushes of a data output. */
  data?: Bytes[];
  /** Amount that a Decred ticket commits to, in its smallest unit. */
  amount?: string;
  /** The payment behind a script hash. */
  redeem?: Partial<Payment>;
  /** Bare multisig: m of these n keys have to sign. */
  m?: number;
  n?: number;
  pubkeys?: Bytes[];
  /** In the form of scripts, with the hash type at its end. */
  signature?: Bytes;
  signatures?: Bytes[];
  /** What a transaction that spends the output carries for it, once that is known. */
  input?: Bytes;
  witness?: Bytes[];
}

export interface PaymentOptions {
  /** Whether the given fields are checked against each other; they are unless this is false. */
  validate?: boolean;
}

export type PaymentForm = (fields: Partial<Payment>, options?: PaymentOptions) => Payment;

export type Derived = { [Field in keyof Payment]?: (payment: Payment) => Payment[Field] };

export function assertSource(fields: Partial<Payment>, sources: (keyof Payment)[]): void {
  if (sources.every((source) => fields[source] === undefined)) throw new TypeError('Not enough data');
}

export function assertBytes(value: unknown, ...lengths: number[]): void {
  if (value === undefined) return;
  const fits = value instanceof Uint8Array && (lengths.length === 0 || lengths.includes(value.length));
  if (!fits) throw new TypeError(['Expected', lengths.join(' or '), 'bytes'].filter(Boolean).join(' '));
}

/** Each derived field is computed when it is first read, from the fields given and derived before it. */
export function createPayment(
  base: Pick<Payment, 'name' | 'network'>,
  fields: Partial<Payment>,
  derived: Derived,
): Payment {
  const payment: Payment = { ...base };
  const define = (field: string, value: unknown) =>
    Object.defineProperty(payment, field, { value, enumerable: true, configurable: true, writable: true });
  for (const [field, derive] of Object.entries(derived)) {
    Object.defineProperty(payment, field, {
      get() {
        const value = derive(payment);
        define(field, value);
        return value;
      },
      enumerable: true,
      configurable: true,
    });
  }
  for (const [field, value] of Object.entries(fields)) {
    if (value !== undefined && field !== 'name') define(field, value);
  }
  return payment;
}
