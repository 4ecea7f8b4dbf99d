import type {
  BuyList,
  BuyProviderInfo,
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

type Read<Value = unknown> = (value: unknown) => Value;

const MAX_LENGTH = 1000;
/** For a contract's call, and for what a provider's page is sent. */
const MAX_DATA_LENGTH = 100_000;
const MAX_AMOUNT_LENGTH = 80;

/** Control and direction marks, halves of letters and whatever else isn't seen. */
const UNSEEN = /[\p{C}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}]+/gu;
/** It is written out in full, so the exponent is short. */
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
  return typeof value === 'string' ? value : fail();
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

type ReadField = (field: unknown, name: string) => unknown;

/** Leaves out what is read as nothing. */
const mapValues = (value: unknown, read: ReadField) =>
  Object.fromEntries(
    Object.entries(isRecord(value) || isEmptyRecord(value) ? (value as object) : fail()).flatMap(
      ([name, field]) => {
        const result = field === null ? undefined : read(field, name);
        return result === undefined ? [] : [[name, result]];
      },
    ),
  );

const readField: ReadField = (field, name) => {
  const read = READERS.get(name);
  if (!read) return field;
  return field === '' ? undefined : read(field);
};

const unlessEmpty =
  (read: Read): Read =>
  (value) =>
    isEmptyRecord(value) ? undefined : read(value);

/**
 * A record of the partner whose known fields are what screens and payments count on. Null and empty ones count as
 * absent. It throws rather than leave another out: a payment without its tag is lost.
 */
export const readRecord: Read = (value) => mapValues(value, readField);

export const readList = listOf(readRecord);

/** A trade that is stored already is kept without the fields that can't be read. */
export const repairRecord = (value: object): object =>
  mapValues(value, (field, name) => {
    try {
      return readField(field, name);
    } catch {
      return undefined;
    }
  });

const bank: Read = (value) =>
  mapValues(value, (field, name) => (name === 'verified' ? flag(field) : text(field)));

const call: Read = (value) =>
  mapValues(value, (field, name) => (name === 'value' ? amount(field) : textUpTo(MAX_DATA_LENGTH)(field)));

/** Goes on to the provider's page as it is, but must fit into an address. */
const pageField: Read = (value) =>
  typeof value === 'object' ? fail() : String(value).replace(/\p{Cs}/gu, '\ufffd');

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
  | VoucherQuote
  | ExtraFieldDescription;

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
const FIELDS = {
  ...by(text, ['status', 'exchange', 'paymentId', 'originalPaymentId', 'orderId', 'quoteId', 'paymentMethod', 'country']),
  ...by(text, ['fiatCurrency', 'receiveCurrency', 'cryptoCurrency', 'send', 'receive', 'suggestedFiatCurrency']),
  ...by(text, ['receiveAddress', 'destinationAddress', 'sendAddress', 'partnerPaymentExtraId', 'fromAddress']),
  ...by(text, ['approvalType', 'approvalSendTxHash', 'receiveTxHash', 'txid', 'formMethod', 'type', 'voucherSiteOrigin']),
  ...by(text, ['name', 'companyName', 'logo', 'kycPolicy', 'ticker', 'category', 'token']),
  ...by(prose, ['infoNote', 'description']),
  ...by(amount, ['fiatStringAmount', 'receiveStringAmount', 'cryptoStringAmount', 'sendStringAmount', 'cryptoAmount']),
  ...by(amount, ['approvalStringAmount', 'preapprovedStringAmount', 'swapSlippage']),
  ...by(number, ['min', 'minFiat', 'maxFiat', 'minCrypto', 'maxCrypto', 'approvalGasEstimate', 'swapGasEstimate']),
  ...by(flag, ['isDex', 'isFixedRate', 'wantCrypto', 'amountInCrypto', 'required']),
  ...by(webAddress, ['siteUrl', 'formAction']),
  ...by(helpAddress, ['statusUrl', 'supportUrl', 'kycUrl']),
  ...by(listOf(text), ['tags', 'tradedFiatCurrencies', 'tradedCoins', 'buyTickers', 'sellTickers']),
  error: (value) => (value === false || isEmptyRecord(value) ? undefined : prose(value)),
  max: (value) => (value === 'NONE' ? value : number(value)),
  providers: readList,
  bankAccounts: listOf(bank),
  bankAccount: unlessEmpty(bank),
  trade: unlessEmpty(readRecord),
  tradeForm: unlessEmpty(readRecord),
  form: unlessEmpty(readRecord),
  extraFieldDescription: unlessEmpty(readRecord),
  fields: (value) => mapValues(value, pageField),
  dexTx: unlessEmpty(call),
} satisfies Record<Field, Read>;

const READERS = new Map<string, Read>(Object.entries(FIELDS));
