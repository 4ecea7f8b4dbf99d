/*
 * Signs transactions through a test host and has ethers recover the sender from the signature.
 * Recovery hashes the fields as the network reads them, so a field that the device understood
 * differently leads to another address than OWN. The first tests vary the data size, the fee type
 * and the chain id; the last one checks which parameters are refused, and with what message. All
 * of them share one host, started before and stopped after.
 */
import { Transaction } from 'ethers';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { startHost } from '../../../test/startHost.ts';
import { succeed } from '../../../test/startWallet.ts';
import type { EthereumSignTransactionParams } from './EthereumSignTransaction.ts';

const path = "m/44'/60'/0'/0/0";
/**
 * The address of the test wallet's key at the path above; the two have to change together.
 */
const OWN = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost();
  await host.connected();
});
afterAll(() => host.stop());

/** Leading zeroes everywhere: they count in an address and in data, and don't in a quantity. */
const common = {
  to: '0x00000000219ab540356cBB839Cbe05303d7705Fa',
  value: '0x0',
  gasLimit: '0x05208',
  nonce: '0x000102',
};
/**
 * The price has no "0x" on purpose, as both notations are accepted. It equals 20,000,000,000 in
 * the expected transactions.
 */
const legacy = { ...common, gasPrice: '04a817c800', chainId: 1 };
/**
 * The maximum fee has nine digits, so it must be padded to whole bytes on its way to the device.
 */
const eip1559 = {
  ...common,
  maxFeePerGas: '0x4a817c800',
  maxPriorityFeePerGas: '0x1',
  chainId: 1,
  accessList: [{ address: common.to, storageKeys: [`0x${'00'.repeat(31)}07`] }],
};
/** What the network reads of it. */
const plain = { to: common.to, value: 0n, gasLimit: 0x5208n, nonce: 0x102 };

const sign = (transaction: EthereumSignTransactionParams['transaction']) =>
  succeed(host.connect.ethereumSignTransaction({ path, transaction }));

describe('an independent library finds the sender of a transaction', () => {
  // The first message holds up to 1024 bytes: 0 and 1024 need no further chunk, 1025 leaves a
  // single byte over, and 5000 leaves 3976.
  test.each([0, 1024, 1025, 5000])('with %i bytes of data', async (size) => {
    // Zero bytes would vanish if data were shortened the way quantities are.
    const data = `0x${'00'.repeat(size)}`;
    const old = { ...plain, data, type: 0, chainId: 1, gasPrice: 20_000_000_000n };
    expect(Transaction.from({ ...old, signature: await sign({ ...legacy, data }) }).from).toBe(OWN);

    const { accessList } = eip1559;
    const fees = { maxFeePerGas: 20_000_000_000n, maxPriorityFeePerGas: 1n, accessList };
    const signature = await sign({ ...eip1559, data });
    expect(Transaction.from({ ...plain, ...fees, data, type: 2, chainId: 1, signature }).from).toBe(OWN);
  });

  test.each([
    ['of a chain whose id is too large for the device to add', 11297108109, 2n * 11297108109n + 35n],
    ['of no chain', undefined, 27n],
  ])('%s', async (_, chainId, v) => {
    // Silences the expected warning and counts it.
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    // Removes the key altogether, so that the second case has no chainId.
    const { chainId: _mainnet, ...transaction } = legacy;
    const signature = await sign(chainId ? { ...transaction, chainId } : transaction);
    // The parity adds 0 or 1: the large chain gives 22594216253 or 22594216254, no chain 27 or 28.
    expect([v, v + 1n]).toContain(BigInt(signature.v));
    expect(warn.mock.calls).toHaveLength(chainId ? 0 : 1);
    warn.mockRestore();
    const tx = { ...plain, type: 0, chainId, gasPrice: 20_000_000_000n, signature };
    expect(Transaction.from(tx).from).toBe(OWN);
  });
});

// Each row overrides part of a valid request. An empty maxPriorityFeePerGas makes the transaction
// count as legacy, which is why gasPrice is the one reported missing.
test.each([
  ['Parameter "transaction" is missing.', { transaction: undefined }],
  ['Not a valid path', { path: "m/44'/60'" }],
  ['Parameter "gasPrice" is missing.', { transaction: { ...eip1559, maxPriorityFeePerGas: '' } }],
  ['Parameter "chainId" has invalid type. "number" expected.', { transaction: { ...legacy, chainId: '1' } }],
  ['Parameter "value" has invalid type. "string" expected.', { transaction: { ...eip1559, value: 0 } }],
  // A missing digit would otherwise be made up for, and the money gone.
  ['Invalid address', { transaction: { ...legacy, to: common.to.slice(0, -1) } }],
])('refuses with "%s"', async (error, changes) => {
  // The round trip through JSON drops keys that are undefined, so the first row really lacks its
  // transaction.
  const params = JSON.parse(JSON.stringify({ path, transaction: legacy, ...changes }));
  const response = await host.connect.ethereumSignTransaction(params);
  expect(response).toMatchObject({ success: false, payload: { error } });
});
