/*
 * Plays the wallet against the simulated partner over HTTP, and checks the answers against what
 * arrives on the local chains. One world serves all the tests and isn't reset between them, so
 * they take accounts with random keys. A trade record travels back and forth: quotes are fetched,
 * one is sent back as a trade, a form is submitted or a payment made, and the watch route is
 * polled. Blocks are mined just where a status should change, so moving a `mine` or a poll changes
 * what the later lines must expect.
 */
import { createHash, randomUUID, X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import { connect as connectTls } from 'node:tls';
import { parseEther, Wallet } from 'ethers';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { connect } from '../../chain/client.ts';
import { CONTRACTS, readCall, TOKENS } from '../../chain/ethereum/contracts.ts';
import { toUnits } from '../../chain/units.ts';
import { RECEIVERS } from '../../world/accounts.ts';
import { type StartedWorld, startWorld } from '../../world/startWorld.ts';

// biome-ignore lint/suspicious/noExplicitAny: answers are looked at as they come
type Reply = any;

/**
 * It has a query with escaped slashes of its own, so the comparison after the login also shows
 * that the address comes back unchanged.
 */
const returnUrl = 'http://127.0.0.1:21335/buy-redirect?p=%2Fdetail%2Fbtc%2F0&x=1';

let world: StartedWorld;
let eth: Awaited<ReturnType<typeof connect>>;
// The chain client can connect only after the world has started, because the backend's address is
// read from it.
beforeAll(async () => {
  world = await startWorld({ scene: 'empty', port: 0, servicesPort: 0 });
  eth = await connect(`${world.backends.eth}/websocket`);
});
// The client is closed while its server still runs; the world stops after it.
afterAll(async () => {
  eth.close();
  await world.stop();
});

/** The API as one account sees it. */
const newAccount = (descriptor: string = randomUUID()) => {
  // The key is the SHA-256 of the descriptor in hex, which is also how the partner's `register`
  // act finds a customer. The random default gives an account without logins or bank accounts.
  const headers = { 'X-OrvelA-Api': createHash('sha256').update(descriptor).digest('hex') };
  return async (path: string, body?: object): Promise<Reply> => {
    // Without a body this is undefined, and spreading it adds nothing, so the request stays a GET.
    const options = body && { method: 'POST', body: JSON.stringify(body) };
    return (await fetch(`${world.services.url}/api/${path}`, { headers, ...options })).json();
  };
};

/** As the wallet does, under ids of its own. */
const pick = (quotes: Reply[], exchange: string) => ({
  ...quotes.find((quote) => quote.exchange === exchange),
  orderId: randomUUID(),
  paymentId: randomUUID(),
});

/**
 * The `!` is for the types alone: an unknown id gives undefined, and reading `payments` from it
 * fails the test.
 */
const orderOf = async (id: string) => (await world.partner.orders()).find((order) => order.id === id)!;
const ethAccount = (descriptor: string) => eth.ask('getAccountInfo', { descriptor });

test('the API needs a key; preflights and the pictures that its lists name need none', async () => {
  const { url } = world.services;
  // The refusal must still carry the CORS header, or a page in a browser couldn't read the status
  // and the error.
  const refused = await fetch(`${url}/api/buy/list`, { headers: { origin: 'http://localhost' } });
  expect([refused.status, refused.headers.get('access-control-allow-origin')]).toEqual([
    401,
    'http://localhost',
  ]);
  expect(await refused.json()).toHaveProperty('error');
  const headers = { 'access-control-request-headers': 'cache-control,content-type,x-orvela-api' };
  const preflight = await fetch(`${url}/api/buy/quotes`, { method: 'OPTIONS', headers });
  expect(preflight.headers.get('access-control-allow-headers')).toContain('x-orvela-api');

  const ask = newAccount();
  // The lists for buying and selling wrap their providers in an object, while the one for
  // exchanges is the array itself.
  const providers = [
    ...(await ask('buy/list')).providers,
    ...(await ask('sell/list')).providers,
    ...(await ask('exchange/list')),
  ];
  const quotes = await ask('buy/quotes', {
    fiatCurrency: 'EUR',
    receiveCurrency: 'BTC',
    fiatStringAmount: '500',
  });
  const pictures = [
    ...providers.map(({ logo }) => `exchange/${logo}`),
    ...(await ask('exchange/coins')).map(({ ticker }: Reply) => `coins/orvel/${ticker}.svg`),
    ...quotes.map(({ paymentMethod }: Reply) => `paymentMethods/orvel/${paymentMethod}.svg`),
  ];
  // The path is passed as the message, so a failure names the picture that is missing.
  for (const path of pictures) expect((await fetch(`${url}/images/${path}`)).status, path).toBe(200);
});

describe('buying', () => {
  const request = {
    wantCrypto: true,
    fiatCurrency: 'USD',
    receiveCurrency: 'ETH',
    cryptoStringAmount: '0.25',
  };

  test('offers that are out of range keep the amount and name their limits; other currencies are marked', async () => {
    // 30 dollars lie above Larkpay's minimum of 20 and below Mintgate's of 50. Eurolane trades in
    // euros alone, so its offer is marked as an alternative.
    const quotes = await newAccount()('buy/quotes', {
      ...request,
      wantCrypto: false,
      fiatStringAmount: '30',
    });
    // An array must match in length and order too: Larkpay gives two offers, one for each payment
    // method, and the others one each.
    expect(quotes).toMatchObject([
      {
        exchange: 'larkpay',
        fiatStringAmount: '30',
        quoteId: expect.any(String),
        receiveStringAmount: expect.stringMatching(/^0\.0/),
      },
      { exchange: 'larkpay', paymentMethod: 'creditCard' },
      {
        exchange: 'mintgate',
        fiatStringAmount: '30',
        fiatCurrency: 'USD',
        minFiat: 50,
        error: expect.any(String),
      },
      { exchange: 'eurolane', fiatCurrency: 'EUR', tags: ['alternativeCurrency'] },
    ]);
  });

  test('login, payment, and the coins arrive once', async () => {
    // The second account asks for the same things, to show that logins and trades belong to one
    // key.
    const [ask, other] = [newAccount(), newAccount()];
    // Mintgate needs a login, so this first quote has no `quoteId` and the trade is answered with
    // a login form.
    const login = await ask('buy/trade', {
      trade: pick(await ask('buy/quotes', request), 'mintgate'),
      returnUrl,
    });
    expect(login.trade.status).toBe('LOGIN_REQUEST');
    const { formMethod: method, formAction, fields } = login.tradeForm.form;
    const page = await fetch(formAction, { method, body: new URLSearchParams(fields) });
    expect(page.status).toBe(200);
    // Submitting the form is what logs the account in; opening the page above isn't enough.
    expect(await world.partner.submit({ fields })).toBe(returnUrl);
    expect(pick(await other('buy/quotes', request), 'mintgate').quoteId).toBeUndefined();

    // The quote is fetched again because the earlier one has no `quoteId`; after the login there
    // is one.
    const quote = pick(await ask('buy/quotes', request), 'mintgate');
    // A Bitcoin address can't receive ETH. The error comes inside the trade, together with the
    // wallet's own `paymentId`.
    expect(await ask('buy/trade', { trade: { ...quote, receiveAddress: RECEIVERS.btc }, returnUrl })).toEqual(
      {
        trade: expect.objectContaining({
          paymentId: quote.paymentId,
          error: expect.stringMatching(/no address/),
        }),
      },
    );
    // The amount of 99 is a change on the wallet's side that must have no effect: the balance at
    // the end is 0.25 ETH, as it was offered.
    const receiveAddress = Wallet.createRandom().address;
    const { trade } = await ask('buy/trade', {
      trade: { ...quote, receiveAddress, receiveStringAmount: '99' },
      returnUrl,
    });
    // Mintgate gives payments its own ids, so `paymentId` is replaced and the wallet's id moves to
    // `originalPaymentId`. The polls below send the new one.
    expect(trade).toMatchObject({ status: 'SUBMITTED', originalPaymentId: quote.paymentId });
    expect(trade.paymentId).not.toBe(quote.paymentId);
    expect(await ask('buy/watch/0', trade)).toEqual({ status: 'SUBMITTED' });
    expect(await other('buy/watch/0', trade)).toEqual({ error: expect.any(String) });

    await world.partner.submit((await ask('buy/tradeform', { trade, returnUrl })).form);
    // Polls move the trade on. The second SUCCESS is there to show that one more poll doesn't pay
    // again.
    for (const status of ['APPROVAL_PENDING', 'SUCCESS', 'SUCCESS'])
      expect(await ask('buy/watch/0', trade)).toEqual({ status });
    // The test mines no block after the payout, so the coins are looked for in the unconfirmed
    // balance. Two payouts would make it 0.5 ETH.
    expect(await ethAccount(receiveAddress)).toMatchObject({
      unconfirmedBalance: String(parseEther('0.25')),
    });
  });

  test('a test holds a trade at a status, and makes an answer wrong', async () => {
    const ask = newAccount();
    // Larkpay needs no login, so the first quote can be traded at once.
    const quote = { ...pick(await ask('buy/quotes', request), 'larkpay'), receiveAddress: RECEIVERS.eth };
    // The fault changes the answer and not the order behind it: the trade says BTC, yet the
    // provider's page still shows 0.25 ETH.
    await world.services.fault({
      path: '/api/buy/trade',
      fault: 'wrong',
      set: { 'trade.receiveCurrency': 'BTC' },
    });
    const { trade, tradeForm } = await ask('buy/trade', { trade: quote, returnUrl });
    expect(trade).toMatchObject({ receiveCurrency: 'BTC', paymentId: quote.paymentId });
    expect(await (await fetch(tradeForm.form.formAction)).text()).toContain(`0.25 ETH at ${RECEIVERS.eth}`);
    await world.partner.submit(tradeForm.form);
    // Setting a status also removes the order's next step, so the poll can't move it on although
    // the form was submitted.
    await world.partner.setStatus(trade.paymentId, 'WAITING_FOR_USER');
    expect(await ask('buy/watch/3', trade)).toEqual({ status: 'WAITING_FOR_USER' });
  });
});

test('a sale needs a bank account, succeeds with the whole amount in a block, and counts every payment', async () => {
  const ask = newAccount();
  const request = {
    amountInCrypto: true,
    cryptoCurrency: 'BTC',
    fiatCurrency: 'USD',
    cryptoStringAmount: '0.01',
  };
  // No bank account is chosen here, so the partner asks for one first. Submitting that form adds a
  // verified account.
  const first = await ask('sell/fiat/trade', {
    trade: pick(await ask('sell/fiat/quotes', request), 'larkpay'),
    returnUrl,
  });
  expect(first.trade.status).toBe('SITE_ACTION_REQUEST');
  await world.partner.submit(first.tradeForm.form);

  // The new quote carries the account that was just added, which `sell` then chooses.
  const quote = pick(await ask('sell/fiat/quotes', request), 'larkpay');
  // Each call sends the same quote with the same `orderId`. The two run at once and must give one
  // order, with one deposit address.
  const sell = () =>
    ask('sell/fiat/trade', { trade: { ...quote, bankAccount: quote.bankAccounts[0] }, returnUrl });
  const [{ trade }, again] = await Promise.all([sell(), sell()]);
  expect(trade).toMatchObject({ status: 'PENDING', orderId: quote.orderId, cryptoStringAmount: '0.01' });
  expect(again).toEqual({ trade });

  // 0.01 BTC is 1,000,000 satoshi. The first payment is one short and gets mined; the second
  // brings the missing satoshi but still waits for a block, so the sale stays PENDING.
  await world.pay('btc', trade.destinationAddress, '999999');
  await world.mine('btc');
  const { pending } = await world.pay('btc', trade.destinationAddress, '1');
  expect(await ask('sell/fiat/confirm', { ...trade, txid: pending[0] })).toMatchObject({
    status: 'PENDING',
    orderId: quote.orderId,
  });
  expect(await ask('sell/fiat/watch/0', trade)).toEqual({ status: 'PENDING' });
  // Now the whole amount is in blocks, 999,999 + 1, and the next poll finds the sale done.
  await world.mine('btc');
  expect(await ask('sell/fiat/watch/1', trade)).toEqual({ status: 'SUCCESS' });
  expect((await orderOf(trade.orderId)).payments).toMatchObject([{ amount: '999999' }, { amount: '1' }]);
});

test('an exchange of XRP waits for its tag, then pays the token', async () => {
  const ask = newAccount();
  const request = { send: 'XRP', receive: 'USDT20', sendStringAmount: '100', dex: 'enable' };
  const quotes = await ask('exchange/quotes', request);
  // There are two offers although `dex` is enabled, because the pool trades only coins on
  // Ethereum. Driftline has no upper limit, which is written as NONE.
  expect(quotes).toMatchObject([{ max: expect.any(Number) }, { max: 'NONE' }]);
  const addresses = { receiveAddress: Wallet.createRandom().address, refundAddress: RECEIVERS.xrp };
  // 1 XRP is below the limits. Such an offer is still listed, but trading it must fail.
  const [tooSmall] = await ask('exchange/quotes', { ...request, sendStringAmount: '1' });
  expect(await ask('exchange/trade', { trade: tooSmall, ...addresses })).toEqual({
    error: expect.any(String),
  });

  const trade = await ask('exchange/trade', { trade: quotes[0], ...addresses });
  const watch = async () => (await ask('exchange/watch/0', trade)).status;
  // 100 XRP in drops, of which a coin has 1,000,000.
  const payment = { to: trade.sendAddress, amount: '100000000' };
  // This payment has the right amount and address but no tag, so the trade goes on waiting.
  await world.chain.control('xrp', 'past', [payment]);
  expect(await watch()).toBe('CONFIRM');
  // The trade holds the tag as text, while the chain takes a number.
  await world.chain.control('xrp', 'past', [{ ...payment, tag: Number(trade.partnerPaymentExtraId) }]);
  expect(await watch()).toBe('CONFIRMING');
  await world.mine('xrp');
  // The elements are evaluated in order, so the first poll sees CONVERTING and the second SUCCESS.
  expect([await watch(), await watch()]).toEqual(['CONVERTING', 'SUCCESS']);
  // The payment without a tag is listed too, although it didn't move the trade.
  expect((await orderOf(trade.orderId)).payments).toHaveLength(2);
  await world.mine('eth');
  expect((await ethAccount(addresses.receiveAddress)).tokens).toMatchObject([
    { symbol: 'USDT', balance: String(toUnits(trade.receiveStringAmount, 6)) },
  ]);
});

describe('a swap', () => {
  // Gives a new wallet ether for its fees and 500 USDT, which has 6 decimals, and mines them so
  // that they can be spent. The functions that it returns share this wallet and its account.
  const begin = async (send: string, receive: string, sendStringAmount: string) => {
    const [ask, wallet] = [newAccount(), Wallet.createRandom()];
    const { address } = wallet;
    await world.pay('eth', address);
    await world.chain.control('eth', 'pay', { address, amount: '500000000', token: 'USDT' });
    await world.mine('eth');
    const quotes = await ask('exchange/quotes', { send, receive, sendStringAmount, dex: 'enable' });
    // The wallet is new, so its count starts at 0. Each signature takes the next number, so
    // transactions must be sent in the order in which they are signed.
    let nonce = 0;
    return {
      address,
      quote: { ...quotes.find(({ isDex }: Reply) => isDex), fromAddress: address },
      // Approval, swap and the report of a sent transaction all go through this one route; the
      // status and hashes in the trade tell them apart.
      step: (trade: object) =>
        ask('exchange/trade', { trade, receiveAddress: address, refundAddress: address }),
      watch: async (trade: object) => (await ask('exchange/watch/0', trade)).status,
      // Signs the partner's transaction, sends it and gives its hash. `value` is in whole ether,
      // hence `parseEther`. It mines nothing, so tests can look at the state before the block.
      sign: async ({ dexTx: { to, value, data } }: Reply): Promise<string> => {
        const call = {
          to,
          data,
          value: parseEther(value),
          nonce: nonce++,
          chainId: 1,
          gasPrice: 25e9,
          gasLimit: 90_000,
        };
        return (await eth.ask('sendTransaction', { hex: await wallet.signTransaction(call) })).result;
      },
    };
  };

  test('of a token is approved first, and uses the allowance up', async () => {
    const { address, quote, step, watch, sign } = await begin('USDT20', 'DAI', '200');
    const approval = await step(quote);
    expect(approval).toMatchObject({
      status: 'APPROVAL_REQ',
      preapprovedStringAmount: '0',
      dexTx: { value: '0' },
    });
    // An approval is a call to the token's contract; the pool appears in its data as the spender.
    // 200 USDT are 200,000,000 units.
    expect(approval.dexTx.to.toLowerCase()).toBe(TOKENS.USDT.contract);
    expect(readCall('approve', approval.dexTx.data)).toEqual({
      address: CONTRACTS.pool,
      value: 200_000_000n,
    });
    // An infinite approval asks for the largest 256-bit number, whose 64 hex digits are all f.
    expect((await step({ ...approval, approvalType: 'INFINITE' })).dexTx.data).toMatch(/f{64}$/);

    const pending = await step({
      ...approval,
      status: 'APPROVAL_PENDING',
      approvalSendTxHash: await sign(approval),
    });
    // The approval is sent but in no block yet, so neither the answer nor a poll may go further.
    expect([pending.status, await watch(pending)]).toEqual(['APPROVAL_PENDING', 'APPROVAL_PENDING']);
    await world.mine('eth');
    expect(await watch(pending)).toBe('CONFIRM');
    const usual = await step({ ...pending, status: 'CONFIRM' });
    // The tolerated slippage is part of the call, so another value must give other data than
    // `usual` has.
    const swap = await step({ ...usual, swapSlippage: '0.5' });
    expect(swap).toMatchObject({
      swapSlippage: '0.5',
      approvalSendTxHash: pending.approvalSendTxHash,
      receiveAddress: address,
    });
    expect(swap.dexTx.data).not.toBe(usual.dexTx.data);

    const sent = await step({ ...swap, status: 'CONFIRMING', receiveTxHash: await sign(swap) });
    expect([sent.status, await watch(sent)]).toEqual(['CONFIRMING', 'CONFIRMING']);
    await world.mine('eth');
    // Two polls at once may disagree on who sees the success, so one is enough. The DAI balance
    // below shows that the payout happened once.
    expect(await Promise.all([watch(sent), watch(sent)])).toContain('SUCCESS');
    // The approval was for exactly 200 USDT and the swap spent them, so nothing is left of it.
    expect(await step(sent)).toMatchObject({ status: 'SUCCESS', preapprovedStringAmount: '0' });
    await world.mine('eth');
    // 500 − 200 leaves 300 USDT. DAI has 18 decimals like ether, so `parseEther` converts its
    // amount.
    expect((await ethAccount(address)).tokens).toMatchObject([
      { symbol: 'USDT', balance: '300000000' },
      { symbol: 'DAI', balance: String(parseEther(quote.receiveStringAmount)) },
    ]);
  });

  test('asks for an approval again once the allowance is revoked', async () => {
    const { address, quote, step, watch, sign } = await begin('USDT20', 'ETH', '200');
    // An allowance of 1000 covers the 200 to be swapped, so the trade is ready at CONFIRM and can
    // be asked to revoke.
    await world.partner.allow(address, 'USDT20', '1000');
    const revocation = await step({ ...(await step(quote)), approvalType: 'ZERO' });
    expect(revocation).toMatchObject({
      status: 'CONFIRM',
      approvalType: 'ZERO',
      preapprovedStringAmount: '1000',
    });
    const pending = await step({
      ...revocation,
      status: 'APPROVAL_PENDING',
      approvalSendTxHash: await sign(revocation),
    });
    await world.mine('eth');
    // Once the revocation is in a block the allowance is 0, which is less than 200.
    expect(await watch(pending)).toBe('APPROVAL_REQ');
  });

  test('of the coin needs no approval, and succeeds although the partner was never told of it', async () => {
    const { quote, step, watch, sign } = await begin('ETH', 'LOC', '0.1');
    const swap = await step(quote);
    expect(swap).toMatchObject({ status: 'CONFIRM', dexTx: { value: '0.1' } });
    // The hash isn't reported through `step`; the partner first gets it with the poll, after the
    // block.
    const receiveTxHash = await sign(swap);
    await world.mine('eth');
    expect(await watch({ ...swap, status: 'CONFIRMING', receiveTxHash })).toBe('SUCCESS');
    expect((await orderOf(swap.orderId)).payments).toMatchObject([{ txid: receiveTxHash }]);
  });
});

test('the voucher shop has the certificate that the browser is told of, and a checkout is one trade', async () => {
  const [rules, trusted] = await world.partner.browserArguments();
  // The port is the last part of the browser's host rule. The usual check of the certificate is
  // turned off, since its name and key are compared by hand below.
  const socket = connectTls({
    port: Number(rules!.split(':').at(-1)),
    host: '127.0.0.1',
    rejectUnauthorized: false,
  });
  // There is no peer certificate to read before the handshake has finished.
  await once(socket, 'secureConnect');
  const certificate = new X509Certificate(socket.getPeerCertificate().raw);
  socket.destroy();
  // `checkHost` gives undefined when the name doesn't fit.
  expect(certificate.checkHost('shop.voucher.example')).toBeDefined();
  // The browser is told of the key by the base64 SHA-256 of its SPKI in DER form, so the same
  // bytes are hashed here.
  const key = certificate.publicKey.export({ type: 'spki', format: 'der' });
  expect(trusted).toContain(createHash('sha256').update(key).digest('base64'));

  const ask = newAccount();
  const checkout = (data: string) =>
    ask('sell/voucher/trade', { exchange: 'giftgrove', cryptoCurrency: 'BTC', data });
  // Equal data must lead to the same trade, and other data to another payment.
  const trade = await checkout('Books 1');
  expect(trade).toMatchObject({ status: 'SEND_CRYPTO', destinationAddress: expect.stringMatching(/^bc1/) });
  expect(await checkout('Books 1')).toEqual(trade);
  expect((await checkout('Books 2')).paymentId).not.toBe(trade.paymentId);
  // This text is what JavaScript makes of an object that was put into a string by mistake, so it
  // must be refused.
  expect(await checkout('[object Object]')).toEqual({ error: expect.any(String) });
});
