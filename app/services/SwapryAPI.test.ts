/*
 * Checks the partner client against a mocked fetch: which key a request carries, how bad answers
 * turn into errors, and how records are read. The strictest rule is that a record from the partner
 * goes back character for character, even after storage. Each test queues its responses on the
 * shared mock before it calls the client.
 */
import { createHash } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PARTNER_TIMEOUT, SwapryAPI } from './SwapryAPI.ts';

const fetch = vi.fn<typeof globalThis.fetch>();
const sale = { amountInCrypto: true, cryptoCurrency: 'BTC', fiatCurrency: 'EUR' };
const request = { trade: { exchange: 'p' }, receiveAddress: 'a', refundAddress: 'b' };
let partner: SwapryAPI;

// The reset also drops queued responses and recorded calls, so no test sees those of another.
beforeEach(() => {
  vi.stubGlobal('fetch', fetch.mockReset());
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  partner = new SwapryAPI('http://partner');
  partner.createSwapryAPIKey('first');
});
// Restores the clock here too, so that a failure in the timeout test can't leave it faked.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("overlapping requests each carry their own account's key, and none leaves without one", async () => {
  fetch.mockImplementation(async () => Response.json({}));
  const first = partner.getBuyList();
  // Changes the key while the first request is under way; that one must still carry the old key.
  partner.createSwapryAPIKey('second');
  await Promise.all([first, partner.watchBuyTrade({}, 12), new SwapryAPI().getBuyList()]);

  const keyOf = (text: string) => ({ 'X-OrvelA-Api': createHash('sha256').update(text).digest('hex') });
  // The array must match in length too, so a third call, from the client without a key, would fail
  // the test.
  expect(fetch.mock.calls).toMatchObject([
    ['http://partner/api/buy/list', { headers: keyOf('first') }],
    ['http://partner/api/buy/watch/12', { method: 'POST', body: '{}', headers: keyOf('second') }],
  ]);
});

// The client resolves with an error field instead of rejecting. A refusal keeps the partner's own
// text, and an answer of the wrong shape gets a general one.
test.each([
  ['a refusal', Response.json({ error: 'Too late' }, { status: 400 }), 'Too late'],
  ['a bare failure', Response.json({}, { status: 500 }), 'Request rejected with status 500'],
  ['a page', new Response('<h1>'), 'Invalid response from the server'],
  ['no record', Response.json(null), 'Invalid response from the server'],
  [
    'a tag that is a record',
    Response.json({ partnerPaymentExtraId: {} }),
    'Invalid response from the server',
  ],
  ['a status that no screen can show', Response.json({ status: [1] }), 'Invalid response from the server'],
])('%s becomes an error', async (_, response, error) => {
  fetch.mockResolvedValue(response);
  expect(await partner.doExchangeTrade(request)).toMatchObject({ error });
});

test.each([
  ['a trade', (json: string) => json, () => partner.doExchangeTrade(request)],
  ['an offer', (json: string) => `[${json}]`, async () => (await partner.getSellQuotes(sale))?.[0]],
])("of %s, the partner's own fields go back exactly as they came", async (_, write, ask) => {
  // Numbers that JSON.parse and JSON.stringify would change: 1.50 becomes 1.5, 1E400 becomes null
  // and -0 becomes 0.
  const numbers = '"fee":1.50,"rate":0.06513245678912345,"units":1500000000000000000000,"steps":[1E400,-0]';
  const own = `${numbers},"code":"12345678901234567890","note":null`;
  const bank = '{"bankAccount":"DE89","isDefault":true,"since":[2024]}';
  const call = '{"to":"0x1","value":"0","gas":21000,"accessList":[],"chain":null}';
  const memo = '{"name":"Memo","fields":["text"],"max":"28"}';
  const more = `"type":7,"token":{"decimals":6},"bankAccounts":[${bank}],"bankAccount":${bank},"dexTx":${call}`;
  const json = `{"orderId":"o",${own},${more},"extraFieldDescription":${memo}}`;
  fetch.mockResolvedValueOnce(new Response(write(json)));
  // As it comes out of the database.
  const stored = structuredClone((await ask())!);
  fetch.mockResolvedValueOnce(Response.json({}));
  await partner.watchExchangeTrade(stored, 0);
  // Compared as text, so the order of the fields and the spelling of numbers count as well.
  expect(fetch.mock.lastCall?.[1]?.body).toBe(json);
});

test('numbers become decimal texts with all their digits, and unknown fields are kept', async () => {
  // 9007199254740993 is 2^53 + 1, which a JavaScript number rounds to 9007199254740992, so the
  // digits must be read from the text.
  const json = '{"partnerPaymentExtraId":0,"sendStringAmount":1e-7,"quoteId":7.0,"orderId":9007199254740993';
  fetch.mockResolvedValue(new Response(`${json},"own":[1,""]}`));
  expect(await partner.doExchangeTrade(request)).toStrictEqual({
    partnerPaymentExtraId: '0',
    sendStringAmount: '0.0000001',
    quoteId: '7',
    orderId: '9007199254740993',
    own: [1, ''],
  });
});

// Empty strings, null, false, [] and {} are dropped. The strict comparison also rejects a field
// that is present but undefined.
test.each([
  { record: [], error: false },
  { record: {}, error: [] },
])('what is written as empty counts as absent, but for what a page is to be sent: %j', async (empty) => {
  const { record, error } = empty;
  const texts = { min: '', isDex: '', partnerPaymentExtraId: '', status: null };
  const records = { dexTx: record, extraFieldDescription: record, bankAccount: record };
  fetch.mockResolvedValueOnce(Response.json({ ...texts, ...records, error }));
  expect(await partner.doExchangeTrade(request)).toStrictEqual({});
  // The empty trade goes, but the form's empty field stays, since the form has to be submitted
  // with it.
  fetch.mockResolvedValueOnce(Response.json({ trade: record, tradeForm: { form: { fields: { a: '' } } } }));
  expect(await partner.doBuyTrade({ trade: {}, returnUrl: '' })).toStrictEqual({
    tradeForm: { form: { fields: { a: '' } } },
  });
});

test('a silent partner is given up', async () => {
  vi.useFakeTimers();
  // Never answers and rejects only when the client aborts, so the result depends on the client's
  // own time limit.
  fetch.mockImplementation(
    (_, { signal } = {}) =>
      new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
  );
  // Awaited only after the clock has moved; awaiting it here would block the test.
  const answer = partner.watchSellTrade({}, 0);
  await vi.advanceTimersByTimeAsync(PARTNER_TIMEOUT);
  expect(await answer).toEqual({ error: 'No response from the server' });
});
