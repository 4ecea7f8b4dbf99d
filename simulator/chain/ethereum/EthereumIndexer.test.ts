/*
 * Runs an Ethereum chain behind its real server and talks to it as a client would, over a
 * WebSocket, while control calls pay, mine, set fees and replace blocks. The tests share one
 * chain, so blocks, token holdings and a fee that was set carry over from one to the next. Fresh
 * wallets keep their balances and nonces apart, and expected balances are worked out to the last
 * wei.
 */
import { Interface, Wallet } from 'ethers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connect } from '../client.ts';
import { type StartedChain, startChain } from '../startChain.ts';
import { CONTRACTS, TOKENS, writeCall } from './contracts.ts';

/** Enough for every block until another fee is set. */
const gasPrice = 25_000_000_000n;
/**
 * Takes most payments of these tests. What it holds carries over, which matters for the gas of
 * token transfers.
 */
const other = '0x000000000000000000000000000000000000dEaD';

let chain: StartedChain;
let client: Awaited<ReturnType<typeof connect>>;
beforeAll(async () => {
  chain = await startChain();
  client = await connect(`${chain.url}/eth/websocket`);
});
afterAll(async () => {
  client.close();
  await chain.stop();
});

/**
 * The fullest form of the reply: balances, tokens and the transactions, newest first.
 */
const account = (descriptor: string) => client.ask('getAccountInfo', { descriptor, details: 'txs' });
const send = (hex: string) => client.ask('sendTransaction', { hex });

test('ether is received, sent and priced exactly', async () => {
  const wallet = Wallet.createRandom();
  const sign = (nonce: number, value: bigint, chainId = 1, price = gasPrice) =>
    wallet.signTransaction({ to: other, value, nonce, chainId, gasPrice: price, gasLimit: 21_000 });
  // The odd wei at the end would be lost if an amount ever passed through a floating-point number.
  await chain.control('eth', 'pay', { address: wallet.address, amount: '1000000000000000001' });
  expect(await account(wallet.address)).toMatchObject({
    balance: '0',
    unconfirmedBalance: '1000000000000000001',
  });
  await chain.control('eth', 'mine', 1);

  // These two fail before anything is stored. The second could pay its 10^18 wei but not the gas
  // on top, as the wallet has just one wei more than that.
  expect((await send(await sign(0, 1n, 61))).error.message).toMatch(/chain 61/);
  expect((await send(await sign(0, 10n ** 18n))).error.message).toMatch(/insufficient funds/);
  await send(await sign(0, 5n));
  // The same nonce as the waiting payment, at one wei more per gas: a replacement has to offer at
  // least a tenth more. The doubled price then passes and pushes the first payment out.
  expect((await send(await sign(0, 6n, 1, gasPrice + 1n))).error.message).toMatch(/underpriced/);
  const { result } = await send(await sign(0, 7n, 1, gasPrice * 2n));
  expect((await chain.state('eth')).pending).toEqual([result]);
  expect(await account(wallet.address)).toMatchObject({ nonce: '1', unconfirmedTxs: 1 });

  await chain.control('eth', 'mine', 1);
  // Only the replacement counts: 7 wei and 21,000 gas at twice the price. The replaced 5 wei cost
  // nothing.
  const balance = String(10n ** 18n + 1n - 7n - 21_000n * gasPrice * 2n);
  expect(await account(wallet.address)).toMatchObject({ balance, unconfirmedBalance: '0', txs: 2 });

  // The new block is empty, so the payment waits again and the balance is what it was before.
  // Mining once more has to lead to the same balance.
  await chain.control('eth', 'replace', 1);
  expect(await account(wallet.address)).toMatchObject({ balance: '1000000000000000001', txs: 1 });
  await chain.control('eth', 'mine', 1);
  expect(await account(wallet.address)).toMatchObject({ balance, txs: 2 });
});

test('a token payment moves tokens and costs ether, and fails without enough gas', async () => {
  const wallet = Wallet.createRandom();
  await chain.control('eth', 'pay', { address: wallet.address, amount: String(10n ** 18n) });
  await chain.control('eth', 'pay', { address: wallet.address, amount: '500', token: true });
  await chain.control('eth', 'mine', 1);
  const { tokens } = await account(wallet.address);
  expect(tokens).toMatchObject([{ type: 'ERC20', balance: '500', decimals: 6 }]);

  const to = tokens[0].contract;
  const data = new Interface(['function transfer(address, uint256)']).encodeFunctionData('transfer', [
    other,
    200,
  ]);
  // The receiver must hold none of this token yet, so that the estimate includes the dearer first
  // transfer of 30,000 gas.
  const [{ feeLimit }] = await client.ask('estimateFee', { blocks: [1], specific: { to, data } });
  const call = { to, data, gasPrice, chainId: 1 };
  // After this transfer the receiver has tokens, and the next one costs 12,900 instead of 30,000,
  // which is 17,100 less. A limit that is 17,101 lower is thus one unit short: the second call
  // fails, uses up its whole limit and moves nothing, which leaves 500 - 200 = 300 tokens.
  await send(await wallet.signTransaction({ ...call, nonce: 0, gasLimit: feeLimit }));
  await send(await wallet.signTransaction({ ...call, nonce: 1, gasLimit: BigInt(feeLimit) - 17_101n }));
  await chain.control('eth', 'mine', 1);
  expect(await account(wallet.address)).toMatchObject({
    balance: String(10n ** 18n - gasPrice * (BigInt(feeLimit) * 2n - 17_101n)),
    tokens: [{ balance: '300' }],
    txs: 4,
    nonTokenTxs: 1,
    transactions: [{ ethereumSpecific: { status: 0 } }, { ethereumSpecific: { status: 1 } }, {}, {}],
  });
});

test('an estimate counts every byte, with or without "0x", and fails where the call would', async () => {
  // Replies come back even when the call would fail, with the error inside.
  const estimate = (specific: object) => client.ask('estimateFee', { blocks: [1], specific });
  // One byte that isn't zero costs 16 and one zero byte 4, so 21,000 becomes 21,020.
  for (const data of ['0xff00', 'ff00'])
    expect(await estimate({ to: other, data })).toMatchObject([{ feeLimit: '21020' }]);
  const reverted = { error: { message: 'execution reverted' } };
  expect(await estimate({ to: CONTRACTS.failing })).toEqual(reverted);
  // A new wallet has no tokens, so sending a single one reverts.
  const data = writeCall('transfer', other, 1n);
  expect(await estimate({ from: Wallet.createRandom().address, to: TOKENS.USDT.contract, data })).toEqual(
    reverted,
  );
});

test('a token that is asked for is told of without transfers; other contracts are none', async () => {
  const descriptor = Wallet.createRandom().address;
  await chain.control('eth', 'pay', { address: descriptor, amount: '5', token: 'USDT' });
  await chain.control('eth', 'mine', 1);
  const ask = async (contractFilter: string) =>
    (await client.ask('getAccountInfo', { descriptor, details: 'tokenBalances', contractFilter })).tokens;
  // The filter leaves out the USDT payment, so DAI is the only token in the reply, with nothing in
  // it.
  expect(await ask(TOKENS.DAI.contract)).toMatchObject([
    { symbol: 'DAI', decimals: 18, balance: '0', transfers: 0 },
  ]);
  expect(await ask(other)).toBeUndefined();
});

test('a call of another contract moves tokens, and a dropped payment lets its successors wait', async () => {
  const wallet = Wallet.createRandom();
  await chain.control('eth', 'pay', { address: wallet.address, amount: String(10n ** 18n) });
  await chain.control('eth', 'pay', { address: wallet.address, amount: '500', token: 'USDT' });
  await chain.control('eth', 'mine', 1);
  const call = {
    to: CONTRACTS.pool,
    data: writeCall('deposit', TOKENS.USDT.contract, 200n),
    gasPrice,
    gasLimit: 90_000,
    chainId: 1,
  };
  const sent = [];
  // The three deposits would need 600 tokens, but the account has 500. Dropping the middle one
  // leaves a gap at nonce 1, behind which nonce 2 has to wait.
  for (const nonce of [0, 1, 2])
    sent.push((await send(await wallet.signTransaction({ ...call, nonce }))).result);
  await chain.control('eth', 'drop', sent[1]);
  expect((await chain.control('eth', 'mine', 1)).pending).toEqual([sent[2]]);
  // The first free nonce is the gap itself, not 3. The waiting deposit is listed first, so the
  // mined one is at index 1.
  const { tokens, nonce, transactions } = await account(wallet.address);
  expect([nonce, tokens[0].balance]).toEqual(['1', '300']);
  expect(transactions[1].tokenTransfers).toMatchObject([
    { symbol: 'USDT', from: wallet.address, value: '200' },
  ]);

  // Closes the gap, but at a price that the doubled fee rules out, so both transactions wait.
  const filler = { to: other, value: 1n, gasLimit: 21_000, chainId: 1, nonce: 1 };
  await chain.control('eth', 'fee', String(gasPrice * 2n));
  await send(await wallet.signTransaction({ ...filler, gasPrice }));
  expect((await chain.control('eth', 'mine', 1)).pending).toHaveLength(2);
  // At half the fee a single block takes both, nonce 1 and then nonce 2, and the second deposit
  // brings 300 tokens down to 100.
  await chain.control('eth', 'fee', String(gasPrice / 2n));
  expect((await chain.control('eth', 'mine', 1)).pending).toEqual([]);
  expect(await account(wallet.address)).toMatchObject({ nonce: '3', tokens: [{ balance: '100' }] });
});

test('a block takes only what pays its base fee, which rises by an eighth and falls again', async () => {
  // The test before has left a lower fee behind.
  await chain.control('eth', 'fee', String(gasPrice));
  const [exact, ample] = [Wallet.createRandom(), Wallet.createRandom()];
  // Blocks of odd height are the dear ones, so the chain is brought to an even height: from 101 it
  // mines one block, from 102 two. Either way the payments are mined.
  for (const { address } of [exact, ample])
    await chain.control('eth', 'pay', { address, amount: String(10n ** 18n) });
  // The next block is a dear one.
  await chain.control('eth', 'mine', 2 - ((await chain.state('eth')).height % 2));
  const pay = async (wallet: typeof exact, price: bigint) => {
    const tx = { to: other, value: 1n, gasLimit: 21_000, chainId: 1, nonce: 0, gasPrice: price };
    return (await send(await wallet.signTransaction(tx))).result;
  };
  // Offers exactly the base fee, which the dear block refuses and the one after it takes. The
  // other wallet offers nine eighths, 28,125,000,000 wei, which is just enough for the dear one.
  const waits = await pay(exact, gasPrice);
  await pay(ample, (gasPrice * 9n) / 8n);
  expect((await chain.control('eth', 'mine', 1)).pending).toEqual([waits]);
  expect((await chain.control('eth', 'mine', 1)).pending).toEqual([]);
});
