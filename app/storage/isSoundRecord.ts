type Kind = 'text' | 'number' | 'time' | 'either';

const KINDS: [Kind, names: string][] = [
  ['text', 'txid type blockHash amount fee totalSpent address path from to name symbol value hex'],
  ['text', 'balance sent received gasPrice data totalInput totalOutput'],
  ['number', 'blockHeight lockTime n sequence decimals status gasLimit gasUsed size vsize transfers'],
  ['time', 'blockTime time'],
  // An account's is a text, a transaction's a number.
  ['either', 'nonce'],
];

const BY_NAME = new Map(KINDS.flatMap(([kind, names]) => names.split(' ').map((name) => [name, kind])));

/** Seconds; what is later was written in milliseconds. */
const LATEST = 0xffffffff;

const CHECKS: Record<Kind, (value: unknown) => boolean> = {
  text: (value) => typeof value === 'string',
  number: Number.isFinite,
  either: (value) => typeof value === 'string' || Number.isFinite(value),
  time: (value) => Number.isFinite(value) && (value as number) <= LATEST,
};

/**
 * Whether the fields of a stored record that came from a server are of the kinds that the screens count on. Earlier
 * releases have stored whatever a server had sent.
 */
export const isSoundRecord = (value: unknown, name = ''): boolean => {
  if (value === undefined || value === null) return true;
  const kind = BY_NAME.get(name);
  if (kind) return CHECKS[kind](value);
  if (Array.isArray(value))
    return value.every((entry) => isSoundRecord(entry, name === 'addresses' ? 'address' : ''));
  // Rates are only let in as numbers, and there are many of them.
  if (typeof value !== 'object' || name === 'rates') return true;
  for (const field in value)
    if (!isSoundRecord((value as Record<string, unknown>)[field], field)) return false;
  return true;
};
