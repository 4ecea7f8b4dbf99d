import { setTimeout as wait } from 'node:timers/promises';
import type { Route } from '../service.ts';
import { addOwnFields, type Fields, isRecord, takeOwnFields } from './ownFields.ts';

/** What else an honest partner may do. Nothing of it unless a test asks for it. */
export interface Manners {
  /** How fields are written that have no value, which are left out otherwise. */
  blank?: 'null' | 'empty';
  /** Writes amounts and tags as numbers. */
  numbers?: boolean;
  /** Writes limits and estimates as texts. */
  texts?: boolean;
  /** The most decimals of an amount. */
  decimals?: number;
  /** Leaves out of a trade or an offer what it was sent of it. */
  isTerse?: boolean;
  /** Sends back every field that it was sent, unless it has a value of its own. */
  keeps?: boolean;
  /**
   * Of an order's statuses some are skipped, each is told twice, or an older one comes after a newer one, as from
   * servers of which one is behind.
   */
  statuses?: 'skipped' | 'repeated' | 'disordered';
  /** The order of an exchange can be paid only after the next look. */
  isSlow?: boolean;
  /** An order that isn't paid yet is over at the next look. */
  expires?: boolean;
  /** How often providers ask for a login, those that do so at all. */
  logins?: number;
  /** Answers so many milliseconds late. */
  delay?: number;
}

const NUMBERS = /Amount$|^partnerPaymentExtraId$|^swapSlippage$/;
/** What belongs to a step of a trade, and is never left out. */
const OWN = 'orderId paymentId status dexTx sendAddress destinationAddress partnerPaymentExtraId'.split(' ');
/** What is empty, where it isn't a text. */
const EMPTY: Fields = { error: false, dexTx: [], tradeForm: [], bankAccount: [], extraFieldDescription: [] };

const mapFields = (value: unknown, map: (field: unknown, name: string) => unknown): unknown => {
  if (Array.isArray(value)) return value.map((entry) => mapFields(entry, map));
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [name, map(mapFields(field, map), name)]),
  );
};

const writeField =
  ({ blank, numbers, texts, decimals = Infinity }: Manners) =>
  (field: unknown, name: string): unknown => {
    if (field === undefined) return blank && (blank === 'null' ? null : (EMPTY[name] ?? ''));
    if (texts && typeof field === 'number') return String(field);
    if (typeof field !== 'string' || !NUMBERS.test(name) || !/^\d+(\.\d+)?$/.test(field)) return field;
    const [whole, fraction = ''] = field.split('.');
    const rounded = fraction.length > decimals ? Number(field).toFixed(decimals) : field;
    return numbers && `${whole}${fraction}`.length < 16 ? Number(rounded) : rounded;
  };

const isRepeated = (field: unknown, sent: unknown) => JSON.stringify(field) === JSON.stringify(sent);

const completeTrade = (trade: Fields, sent: Fields, earlier: Fields, { isTerse, keeps }: Manners): Fields => {
  const isKnown = ([name, field]: [string, unknown]) =>
    isTerse && !OWN.includes(name) && isRepeated(field, sent[name]);
  const own = Object.entries(trade).filter((entry) => entry[1] !== undefined && !isKnown(entry));
  return { ...(!isTerse && trade), ...(keeps && earlier), ...Object.fromEntries(own) };
};

const shortenOffers = (offers: Fields[], request: Fields) =>
  offers.map((offer) =>
    Object.fromEntries(Object.entries(offer).filter(([name, field]) => !isRepeated(field, request[name]))),
  );

/** Has the routes of the API answer with the manners of the moment. */
export const withManners = (routes: Route[], getManners: () => Manners): Route[] => {
  /** By order, every field that it was ever sent with. */
  const records = new Map<unknown, Fields>();
  const complete = (json: unknown, sent: Fields | undefined, manners: Manners) => {
    if (!sent || !isRecord(json) || json.error || json.form) return json;
    const earlier = { ...records.get(sent.orderId), ...sent };
    records.set(sent.orderId, earlier);
    return isRecord(json.trade)
      ? { ...json, trade: completeTrade(json.trade, sent, earlier, manners) }
      : completeTrade(json, sent, earlier, manners);
  };
  return routes.map(([method, path, answer]) => [
    method,
    path,
    async (request) => {
      const manners = getManners();
      const body = (method === 'POST' ? takeOwnFields(JSON.parse(String(request.body))) : {}) as Fields;
      const { json, ...rest } = await answer({ ...request, body: Buffer.from(JSON.stringify(body)) });
      if (manners.delay) await wait(manners.delay);
      const isShort = manners.isTerse && method === 'POST' && Array.isArray(json);
      const told = isShort
        ? shortenOffers(json, body)
        : complete(json, body.trade as Fields | undefined, manners);
      return { ...rest, json: addOwnFields(mapFields(told, writeField(manners))) };
    },
  ]);
};
