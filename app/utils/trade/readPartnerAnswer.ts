import type {
  BankAccount,
  BuyList,
  BuyProviderInfo,
  DexTransaction,
  ExchangeCoinInfo,
  ExchangeProviderInfo,
  ExtraFieldDescription,
  FiatTradeResponse,
  SellList,
  SellProviderInfo,
  TradeData,
  TradeForm,
  VoucherQuote,
} from '../../state/wallet/partnerRecords.ts';
import { INVALID_RESPONSE } from '../../tables/PARTNER_ERRORS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { readDigits } from './partnerJson.ts';

type Read<Value = unknown> = (value: unknown) => Value;

const MAX_LENGTH = 1000;
/** For a contract's call, and for what a provider's page is sent. */
const MAX_DATA_LENGTH = 100_000;
const MAX_AMOUNT_LENGTH = 80;

/** Control and direction marks, halves of letters and whatever else isn't seen. */
const UNSEEN = /[\p{C}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}]+/gu;
/** An amount is written out in full, so the exponent is short. */
const AMOUNT = /^(\d+\.?\d*|\.\d+)(e[+-]?\d{1,2})?$/i;

const fail = (): never => {
  throw new Error(INVALID_RESPONSE);
};

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Some languages write a record without fields as a list. */
const isEmptyRecord = (value: unknown) =>
  typeof value === 'object' && value !== null && !Object.keys(value).length;

const toText = (value: unknown): string => {
  if (typeof value === 'number') return new Decimal(value).toFixed();
  return typeof value === 'string' ? readDigits(value) : fail();
};

const textUpTo =
  (length: number): Read<string> =>
  (value) => {
    const read = toText(value);
    return read.length > length ? fail() : read.replace(UNSEEN, '');
  };

const text = textUpTo(MAX_LENGTH);

/** What is only read may be cut. */
const prose: Read<string> = (value) => toText(value).slice(0, MAX_LENGTH).replace(UNSEEN, ' ');

const amount: Read<string> = (value) => {
  const read = toText(value);
  if (read && (read.length > MAX_AMOUNT_LENGTH || !AMOUNT.test(read))) return fail();
  return /e|^\.|\.$/i.test(read) ? new Decimal(read).toFixed() : read;
};

const number: Read<number> = (value) => Number(amount(value) || fail());

const flag: Read<boolean> = (value) => (typeof value === 'boolean' ? value : fail());

/** A link that leads nowhere isn't offered. */
const webAddress: Read<string | undefined> = (value) =>
  typeof value === 'string' && URL.canParse(value) && /^https?:/i.test(value) ? value : undefined;

/** Some providers help by e-mail. */
const helpAddress: Read<string | undefined> = (value) =>
  /^mailto:./i.test(`${value}`) ? `${value}` : webAddress(value);

/** One provider's junk doesn't take the others' entries along. */
const listOf =
  <Value>(read: Read<Value>): Read<Value[]> =>
  (value) => {
    if (!Array.isArray(value)) return fail();
    const entries = value.flatMap((entry) => {
      try {
        return [read(entry)];
      } catch {
        return [];
      }
    });
    return value.length && !entries.length ? fail() : entries;
  };

/** By the names of a record's fields. */
type Readers = Pick<Map<string, Read>, 'get'>;

const toReaders = (fields: Record<string, Read>): Readers => new Map(Object.entries(fields));

const readField = (field: unknown, read?: Read) => {
  if (!read) return field;
  return field === null || field === undefined ? undefined : read(field);
};

/** Leaves out what is read as nothing. The partner's own fields, which have no reader, go back to it as they came. */
const mapValues = (value: unknown, readers: Readers) =>
  Object.fromEntries(
    Object.entries(isRecord(value) || isEmptyRecord(value) ? (value as object) : fail()).flatMap(
      ([name, field]) => {
        const result = readField(field, readers.get(name));
        return result === undefined ? [] : [[name, result]];
      },
    ),
  );

const unlessEmpty =
  (read: Read): Read =>
  (value) =>
    isEmptyRecord(value) ? undefined : read(value);

/**
 * A record of the partner whose known fields are what screens and payments count on. Null and empty ones count as
 * absent. It throws rather than leave another out: a payment without its tag is lost.
 */
export const readRecord: Read = (value) => mapValues(value, READERS);

export const readList = listOf(readRecord);

/** The same for a trade or an offer, whose own fields may have the names of other records' fields. */
export const readTrade: Read = (value) => mapValues(value, TRADE_READERS);

export const readTrades = listOf(readTrade);

/** A trade that is stored already is kept without the fields that can't be read. */
export const repairRecord = (value: object): object =>
  mapValues(value, {
    get: (name) => {
      const read = TRADE_READERS.get(name);
      return (
        read &&
        ((field) => {
          try {
            return read(field);
          } catch {
            return undefined;
          }
        })
      );
    },
  });

const BANK_READERS = toReaders({
  holder: text,
  bankAccount: text,
  verified: flag,
} satisfies Record<keyof BankAccount, Read>);

const bank: Read = (value) => mapValues(value, BANK_READERS);

const data = textUpTo(MAX_DATA_LENGTH);

const CALL_READERS = toReaders({
  from: data,
  to: data,
  value: amount,
  data,
} satisfies Record<keyof DexTransaction, Read>);

const call: Read = (value) => mapValues(value, CALL_READERS);

/** Goes on to the provider's page as it is, but must fit into an address. */
const pageField: Read = (value) =>
  typeof value === 'object' ? fail() : readDigits(String(value)).replace(/\p{Cs}/gu, '\ufffd');

/** What `readRecord` reads. */
type PartnerRecord =
  | BuyList
  | SellList
  | BuyProviderInfo
  | SellProviderInfo
  | ExchangeProviderInfo
  | ExchangeCoinInfo
  | TradeData
  | FiatTradeResponse<TradeData>
  | NonNullable<FiatTradeResponse<TradeData>['tradeForm']>
  | TradeForm
  | VoucherQuote;

type FieldOf<Record> = Record extends unknown ? keyof Record : never;
type ValueIn<Record, Name> = Record extends unknown
  ? Name extends keyof Record
    ? NonNullable<Record[Name]>
    : never
  : never;

/** The user's own entry isn't read. */
type Field = Exclude<FieldOf<PartnerRecord>, 'extraField'>;
/** The fields that hold nothing else in any record. */
type FieldWith<Value> = {
  [Name in Field]: [ValueIn<PartnerRecord, Name>] extends [Value] ? Name : never;
}[Field];

const by = <Value, Name extends FieldWith<Value>>(read: Read<Value>, names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, read])) as Record<Name, Read>;

// biome-ignore format: one row a kind
const TRADE_FIELDS = {
  ...by(text, ['status', 'exchange', 'paymentId', 'originalPaymentId', 'orderId', 'quoteId', 'paymentMethod', 'country']),
  ...by(text, ['fiatCurrency', 'receiveCurrency', 'cryptoCurrency', 'send', 'receive']),
  ...by(text, ['receiveAddress', 'destinationAddress', 'sendAddress', 'partnerPaymentExtraId', 'fromAddress']),
  ...by(text, ['approvalType', 'approvalSendTxHash', 'receiveTxHash', 'txid']),
  ...by(amount, ['fiatStringAmount', 'receiveStringAmount', 'cryptoStringAmount', 'sendStringAmount', 'cryptoAmount']),
  ...by(amount, ['approvalStringAmount', 'preapprovedStringAmount', 'swapSlippage']),
  ...by(number, ['min', 'minFiat', 'maxFiat', 'minCrypto', 'maxCrypto', 'approvalGasEstimate', 'swapGasEstimate']),
  ...by(flag, ['isDex', 'wantCrypto', 'amountInCrypto']),
  infoNote: prose,
  error: (value) => (value === false || isEmptyRecord(value) ? undefined : prose(value)),
  max: (value) => (value === 'NONE' ? value : number(value)),
  tags: listOf(text),
  bankAccounts: listOf(bank),
  bankAccount: unlessEmpty(bank),
  extraFieldDescription: unlessEmpty((value) => mapValues(value, EXTRA_READERS)),
  dexTx: unlessEmpty(call),
} satisfies Record<Exclude<keyof TradeData, 'extraField'>, Read>;

// biome-ignore format: one row a kind
const FIELDS = {
  ...TRADE_FIELDS,
  ...by(text, ['name', 'companyName', 'logo', 'kycPolicy', 'ticker', 'category', 'token']),
  ...by(text, ['suggestedFiatCurrency', 'formMethod', 'type', 'voucherSiteOrigin']),
  ...by(flag, ['isFixedRate']),
  ...by(webAddress, ['siteUrl', 'formAction']),
  ...by(helpAddress, ['statusUrl', 'supportUrl', 'kycUrl']),
  ...by(listOf(text), ['tradedFiatCurrencies', 'tradedCoins', 'buyTickers', 'sellTickers']),
  providers: readList,
  trade: unlessEmpty(readTrade),
  tradeForm: unlessEmpty(readRecord),
  form: unlessEmpty(readRecord),
  fields: (value) => mapValues(value, { get: () => pageField }),
} satisfies Record<Field, Read>;

const unlessBlank = (fields: Record<string, Read>): Readers =>
  toReaders(
    Object.fromEntries(
      Object.entries(fields).map(([name, read]) => [
        name,
        (value) => (value === '' ? undefined : read(value)),
      ]),
    ),
  );

const EXTRA_READERS = unlessBlank({
  name: text,
  description: prose,
  required: flag,
  type: text,
} satisfies Record<keyof ExtraFieldDescription, Read>);
const TRADE_READERS = unlessBlank(TRADE_FIELDS);
const READERS = unlessBlank(FIELDS);
