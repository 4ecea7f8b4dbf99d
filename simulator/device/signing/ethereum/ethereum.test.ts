import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { hexlify, Transaction, verifyMessage } from 'ethers';
import { describe, expect, it } from 'vitest';
import type { DeviceMessage } from '../../conversation.ts';
import { path, testDevice } from '../testDevice.ts';

const address_n = path("m/44'/60'/0'/0/0");
const own = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const to = 'd8da6bf26964af9d7eed9e03e53415d37aa96045';
const fees = { gas_price: hexToBytes('04a817c800'), gas_limit: hexToBytes('5208') };
const dynamicFees = {
  max_gas_fee: hexToBytes('04a817c800'),
  max_priority_fee: hexToBytes('01'),
  gas_limit: hexToBytes('5208'),
};

/** Sends the data in chunks of the size that the device asks for. */
const sign = async (type: string, fields: DeviceMessage['message'], data: Uint8Array) => {
  let rest = data.slice(1024);
  const answer = ({ message }: DeviceMessage) => {
    const data_chunk = rest.slice(0, message.data_length);
    rest = rest.slice(message.data_length);
    return { type: 'EthereumTxAck', message: { data_chunk } };
  };
  const { call, shown } = testDevice({ answer });
  const head = { address_n, data_length: data.length, data_initial_chunk: data.slice(0, 1024) };
  const { signature_v, signature_r, signature_s } = await call(type, { ...head, ...fields });
  const signature = { v: signature_v, r: hexlify(signature_r), s: hexlify(signature_s) };
  return { signature, codes: shown.map(([code]) => code) };
};

describe('signs as its own address', () => {
  const value = hexToBytes('0de0b6b3a7640000');

  it.each([0, 1024, 1025, 5000])('a payment with %i bytes of data', async (length) => {
    const data = new Uint8Array(length).fill(7);
    const common = { to: `0x${to}`, value: 10n ** 18n, gasLimit: 21000, data: hexlify(data) };
    const legacy = await sign(
      'EthereumSignTx',
      { ...fees, chain_id: '61', nonce: new Uint8Array(), to, value },
      data,
    );
    const signed = {
      ...common,
      type: 0,
      chainId: 61,
      nonce: 0,
      gasPrice: 20_000_000_000,
      signature: legacy.signature,
    };
    expect(Transaction.from(signed).from).toBe(own);
    expect(legacy.codes).toHaveLength(length ? 3 : 2);

    const access_list = [{ address: to, storage_keys: [new Uint8Array(32).fill(1)] }];
    const request = { ...dynamicFees, access_list, chain_id: '1', nonce: Uint8Array.of(9), to, value };
    const { signature } = await sign('EthereumSignTxEIP1559', request, data);
    const dynamic = {
      ...common,
      type: 2,
      chainId: 1,
      nonce: 9,
      maxFeePerGas: 20_000_000_000,
      maxPriorityFeePerGas: 1,
      accessList: [{ address: `0x${to}`, storageKeys: [`0x${'01'.repeat(32)}`] }],
      signature,
    };
    expect(Transaction.from(dynamic).from).toBe(own);
  });

  it('a message', async () => {
    const message = new TextEncoder().encode('Grüße');
    const { call } = testDevice();
    const { address, signature } = await call('EthereumSignMessage', { address_n, message });
    expect([address, verifyMessage('Grüße', `0x${bytesToHex(signature)}`)]).toEqual([own, own]);
    const verified = await call('EthereumVerifyMessage', { address: own.slice(2), signature, message });
    expect(verified).toEqual({ message: 'Message verified' });
    const forged = call('EthereumVerifyMessage', { address: to, signature, message });
    await expect(forged).rejects.toThrow('Invalid signature');
  });
});

it('shows whom a token transfer pays', async () => {
  const data = hexToBytes(`a9059cbb${to.padStart(64, '0')}${'ff'.padStart(64, '0')}`);
  const token = 'dac17f958d2ee523a2206206994597c13d831ec7';
  const answer = () => ({ type: 'EthereumTxAck', message: {} });
  const { call, shown } = testDevice({ answer });
  const fields = { address_n, ...fees, chain_id: '1', to: token, data_length: 68, data_initial_chunk: data };
  await call('EthereumSignTx', fields);
  const lines = [
    'Send 255 of token dac17f958d2ee523a2206206994597c13d831ec7',
    `to ${own && '0xd8dA6BF26964aF9D7eEd9e03E53415D37aA96045'}`,
  ];
  expect(shown).toEqual([
    ['ButtonRequest_ConfirmOutput', ...lines],
    [expect.anything(), expect.anything(), expect.anything()],
  ]);
});

it.each([
  ['a quantity with a leading zero', { gas_limit: Uint8Array.of(0, 1) }],
  ['a chunk of the wrong size', { data_length: 10 }],
  ['a receiver that is no address', { to: 'd8da' }],
])('refuses %s', async (_, fields) => {
  const request = { address_n, ...fees, chain_id: '1', to, ...fields };
  await expect(testDevice().call('EthereumSignTx', request)).rejects.toThrow('Invalid');
});
