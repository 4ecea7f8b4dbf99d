import { Interface, Wallet } from 'ethers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connect } from '../client.ts';
import { type StartedChain, startChain } from '../startChain.ts';

const gasPrice = 20_000_000_000n;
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

const account = (descriptor: string) => client.ask('getAccountInfo', { descriptor, details: 'txs' });
const send = (hex: string) => client.ask('sendTransaction', { hex });

test('ether is received, sent and priced exactly', async () => {
  const wallet = Wallet.createRandom();
  const sign = (nonce: number, value: bigint, chainId = 1, price = gasPrice) =>
    wallet.signTransaction({ to: other, value, nonce, chainId, gasPrice: price, gasLimit: 21_000 });
  await chain.control('eth', 'pay', { address: wallet.address, amount: '1000000000000000001' });
  expect(await account(wallet.address)).toMatchObject({
    balance: '0',
    unconfirmedBalance: '1000000000000000001',
  });
  await chain.control('eth', 'mine', 1);

  expect((await send(await sign(0, 1n, 61))).error.message).toMatch(/chain 61/);
  expect((await send(await sign(1, 1n))).error.message).toMatch(/nonce too high/);
  expect((await send(await sign(0, 10n ** 18n))).error.message).toMatch(/insufficient funds/);
  await send(await sign(0, 5n));
  expect((await send(await sign(0, 6n, 1, gasPrice + 1n))).error.message).toMatch(/underpriced/);
  const { result } = await send(await sign(0, 7n, 1, gasPrice * 2n));
  expect((await chain.state('eth')).pending).toEqual([result]);
  expect(await account(wallet.address)).toMatchObject({ nonce: '1', unconfirmedTxs: 1 });

  await chain.control('eth', 'mine', 1);
  const balance = String(10n ** 18n + 1n - 7n - 21_000n * gasPrice * 2n);
  expect(await account(wallet.address)).toMatchObject({ balance, unconfirmedBalance: '0', txs: 2 });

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
  const [{ feeLimit }] = await client.ask('estimateFee', { blocks: [1], specific: { to, data } });
  const call = { to, data, gasPrice, chainId: 1 };
  await send(await wallet.signTransaction({ ...call, nonce: 0, gasLimit: feeLimit }));
  await send(await wallet.signTransaction({ ...call, nonce: 1, gasLimit: BigInt(feeLimit) - 1n }));
  await chain.control('eth', 'mine', 1);
  expect(await account(wallet.address)).toMatchObject({
    balance: String(10n ** 18n - gasPrice * (BigInt(feeLimit) * 2n - 1n)),
    tokens: [{ balance: '300' }],
    txs: 4,
    nonTokenTxs: 1,
    transactions: [{ ethereumSpecific: { status: 0 } }, { ethereumSpecific: { status: 1 } }, {}, {}],
  });
});
