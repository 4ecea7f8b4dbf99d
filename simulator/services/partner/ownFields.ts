import { Refusal } from '../../chain/chain.ts';

export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const BANK = { isDefault: true, since: null };

/** What the partner's records hold for itself. It takes them back only with these as they were. */
const OWN: Record<string, Fields> = {
  trade: { rate: 0.06513245678912345, type: 7, campaign: null, token: { decimals: 6, flags: [] } },
  bankAccount: BANK,
  bankAccounts: BANK,
  dexTx: { accessList: [], gas: 210_000 },
};

/** Whatever has a number of its own is a trade, or an offer of one. */
const findOwn = (record: Fields, name = ''): Fields =>
  OWN['orderId' in record || 'paymentId' in record ? 'trade' : name] ?? {};

const mapRecords = (value: unknown, map: (record: Fields, own: Fields) => Fields, name?: string): unknown => {
  if (Array.isArray(value)) return value.map((entry) => mapRecords(entry, map, name));
  if (!isRecord(value)) return value;
  const fields = Object.entries(value).map(([key, field]) => [key, mapRecords(field, map, key)]);
  return map(Object.fromEntries(fields), findOwn(value, name));
};

export const addOwnFields = (answer: unknown): unknown =>
  mapRecords(answer, (record, own) => ({ ...record, ...own }));

/** Takes them out of a request. One that was made by hand has none. */
export const takeOwnFields = (request: unknown): unknown =>
  mapRecords(request, (record, own) => {
    const names = Object.keys(own);
    if (!names.some((name) => name in record)) return record;
    const changed = names.find((name) => JSON.stringify(record[name]) !== JSON.stringify(own[name]));
    if (changed) throw new Refusal(`"${changed}" isn't as it was sent.`);
    return Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));
  });
