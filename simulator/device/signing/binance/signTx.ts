/*
 * Signs a Binance transaction whose messages the host hands over one by one. Each message is
 * checked against the table of its type and confirmed by the person before it is collected. After
 * a last confirmation everything is written as canonical JSON, and that text is signed. The JSON
 * must match what the chain builds byte for byte, or the signature will not verify.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { bech32 } from '@scure/base';
import type { DeviceMessage, Method } from '../../conversation.ts';
import { type Check, checkFields, each, positive, record, text } from '../checkFields.ts';
import { openWallet } from '../wallet.ts';

type Fields = DeviceMessage['message'];

/**
 * Text that is not bech32 decodes to undefined and ends as an empty prefix, which fails the
 * pattern. Both bnb and tbnb pass.
 */
const address: Check = (value) => /^t?bnb$/.test(bech32.decodeUnsafe(String(value))?.prefix ?? '');
const payments = each(record({ address, coins: each(record({ amount: positive, denom: text(32) })) }));
/**
 * A transfer needs at least one entry on each side; the length is tested before the entries.
 */
const some: Check = (list, fields) => (list as unknown[]).length > 0 && payments(list, fields);

const messages: Record<string, Record<string, Check>> = {
  BinanceTransferMsg: { inputs: some, outputs: some },
  BinanceOrderMsg: {
    id: text(64),
    ordertype: (value) => value === 'LIMIT' || value === 'MARKET',
    price: positive,
    quantity: positive,
    sender: address,
    side: (value) => value === 'BUY' || value === 'SELL',
    symbol: text(32),
    timeinforce: (value) => value === 'GTE' || value === 'IOC',
  },
  BinanceCancelMsg: { refid: text(64), sender: address, symbol: text(32) },
};

/** The chain writes these as numbers. */
const numbers: Record<string, number> = { MARKET: 1, LIMIT: 2, BUY: 1, SELL: 2, GTE: 1, IOC: 3 };
/**
 * Fields with these names are written without quotes, at any depth.
 */
const numeric = ['ordertype', 'side', 'timeinforce', 'amount', 'price', 'quantity'];

/** The chain signs JSON without blanks and with sorted keys. */
const toJson = (value: unknown, name = ''): string => {
  // Items of a list get no name, so a plain string among them stays quoted.
  if (Array.isArray(value)) return `[${value.map((item) => toJson(item)).join()}]`;
  if (value !== null && typeof value === 'object') {
    const fields = Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1));
    return `{${fields.map(([key, field]) => `${JSON.stringify(key)}:${toJson(field, key)}`).join()}}`;
  }
  // A side of 'BUY' becomes 1 and a price of 100 stays 100, while account_number, not being
  // listed, keeps its quotes.
  return numeric.includes(name) ? String(numbers[String(value)] ?? value) : JSON.stringify(value);
};

export const binanceSignTx: Method = async (device, request) => {
  checkFields(device, { msg_count: positive, chain_id: text(64) }, request);
  const key = (await openWallet(device))(request.address_n ?? []);
  const msgs: Fields[] = [];
  for (let i = 0; i < request.msg_count; i += 1) {
    // Only the types in the table are accepted as an answer, so the lookup below finds its checks.
    const { type, message } = await device.ask('BinanceTxRequest', {}, ...Object.keys(messages));
    checkFields(device, messages[type]!, message);
    // 'BinanceTransferMsg' is shown as 'Transfer'.
    await device.confirm('ButtonRequest_ConfirmOutput', type.replace(/^Binance|Msg$/g, ''));
    msgs.push(message);
  }
  await device.confirm('ButtonRequest_SignTx', 'Sign transaction?');
  const json = toJson({
    account_number: String(request.account_number ?? 0),
    chain_id: request.chain_id,
    data: null,
    memo: request.memo ?? '',
    msgs,
    sequence: String(request.sequence ?? 0),
    source: String(request.source ?? 0),
  });
  // By default sign hashes the bytes with SHA-256 itself, so the JSON goes in unhashed.
  return {
    type: 'BinanceSignedTx',
    message: { signature: secp256k1.sign(utf8ToBytes(json), key.privateKey!), public_key: key.publicKey! },
  };
};
