/*
 * Turns a partner's raw answer into records whose listed fields have the expected types.
 * readRecord finds a reader for each field by its name and passes unlisted fields on unchanged;
 * readList does the same for an array of records. Nested fields go through the same readers again,
 * and a listed value that doesn't fit throws one general error.
 */
import { Decimal } from '../utils/amount/Decimal.ts';

type Read = (value: unknown) => unknown;

const fail = (): never => {
  throw new Error('Invalid response from the server');
};

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const text: Read = (value) => {
  // String would write 0.0000001 as "1e-7"; toFixed spells out the digits.
  if (typeof value === 'number') return new Decimal(value).toFixed();
  return typeof value === 'string' ? value : fail();
};

/**
 * Takes numbers sent as text too: "12.5" gives 12.5, while "abc" gives NaN and throws.
 */
const number: Read = (value) => {
  const read = Number(text(value));
  return Number.isFinite(read) ? read : fail();
};

const listOf =
  (read: Read): Read =>
  (value) =>
    Array.isArray(value) ? value.map(read) : fail();

const mapValues = (value: unknown, read: (value: unknown, name: string) => unknown) =>
  Object.fromEntries(
    Object.entries(isRecord(value) ? value : fail()).flatMap(([name, field]) =>
      field === null ? [] : [[name, read(field, name)]],
    ),
  );

/**
 * A record of the partner whose known fields have the types that screens and payments count on; null counts as
 * absent. It throws rather than leave a field out: a payment without its tag is lost.
 */
export const readRecord: Read = (value) =>
  mapValues(value, (field, name) => (READERS.get(name) ?? ((same) => same))(field));

export const readList = listOf(readRecord);

const FIELDS: [Read, names: string][] = [
  [text, 'status error exchange paymentId originalPaymentId orderId quoteId paymentMethod infoNote country'],
  [text, 'fiatCurrency receiveCurrency cryptoCurrency send receive suggestedFiatCurrency'],
  [text, 'fiatStringAmount receiveStringAmount cryptoStringAmount sendStringAmount cryptoAmount'],
  [text, 'receiveAddress destinationAddress sendAddress partnerPaymentExtraId holder siteUrl formAction'],
  [text, 'approvalType approvalStringAmount preapprovedStringAmount approvalSendTxHash swapSlippage'],
  [text, 'name companyName logo statusUrl supportUrl kycUrl kycPolicy ticker category token description'],
  [number, 'min minFiat maxFiat minCrypto maxCrypto approvalGasEstimate swapGasEstimate'],
  [(value) => (value === 'NONE' ? value : number(value)), 'max'],
  [listOf(text), 'tags tradedFiatCurrencies tradedCoins buyTickers sellTickers'],
  [readList, 'providers bankAccounts'],
  [readRecord, 'trade tradeForm form extraFieldDescription'],
  [(value) => mapValues(value, String), 'fields'],
  [
    (value) => mapValues(value, (field, name) => (/^(to|value|data)$/.test(name) ? text(field) : field)),
    'dexTx',
  ],
  // A trade's is a record, and that record's is its number.
  [(value) => (isRecord(value) ? readRecord(value) : text(value)), 'bankAccount'],
];

/**
 * Gives each name in the lists an entry of its own; were a name listed twice, the later reader
 * would win. The map is built last, yet readRecord can use it, as it looks inside only when it is
 * called.
 */
const READERS = new Map(FIELDS.flatMap(([read, names]) => names.split(' ').map((name) => [name, read])));
