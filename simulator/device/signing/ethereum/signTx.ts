/*
 * Signs Ethereum transactions, in the older form with a gas price and in the EIP-1559 form with a
 * fee limit. Each method hands sign a function that encodes its own form. sign reads and checks
 * the receiver, value, fee and data, has them confirmed, and then calls that function to get the
 * bytes to hash. Data beyond the first chunk is fetched from the host before anything is shown,
 * because the prompts depend on it.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { getAddress } from 'ethers/address';
import { encodeRlp, formatEther, type RlpStructuredDataish, toBeArray } from 'ethers/utils';
import type { Conversation, DeviceMessage, Method } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { toBigInt } from '../bytes.ts';
import { openWallet } from '../wallet.ts';

type Fields = DeviceMessage['message'];

const chunkSize = 1024;
const none = new Uint8Array();

/**
 * The extra 0 keeps the literal valid for no bytes, which count as zero; a single byte 5 reads as
 * 0x005, so 5.
 */
const number = (bytes: Uint8Array | undefined): bigint => BigInt(`0x0${bytesToHex(bytes ?? none)}`);

/**
 * RLP wants integers without leading zeros, so zero has to come as no bytes at all, and a lone 0
 * byte is refused. 32 bytes is the size of Ethereum's largest integer.
 */
const readQuantity = (device: Conversation, request: Fields, name: string): Uint8Array => {
  const bytes: Uint8Array = request[name] ?? none;
  return bytes[0] === 0 || bytes.length > 32
    ? device.fail('Failure_DataError', `Invalid quantity: ${name}`)
    : bytes;
};

/**
 * An empty or missing receiver is allowed here and gives no bytes, which stands for creating a
 * contract. Capitals are accepted without checking them as a checksum.
 */
const readReceiver = (device: Conversation, to: string | undefined): Uint8Array =>
  /^(0x)?([0-9a-f]{40})?$/i.test(to ?? '')
    ? hexToBytes((to ?? '').replace('0x', ''))
    : device.fail('Failure_DataError', 'Invalid address');

/** The first chunk comes with the request, the rest when asked for. */
const readData = async (device: Conversation, request: Fields): Promise<Uint8Array> => {
  const length: number = request.data_length ?? 0;
  const data = new Uint8Array(length);
  let chunk: Uint8Array = request.data_initial_chunk ?? none;
  for (let read = 0; ; ) {
    const left = length - read;
    // Each chunk must have exactly the size asked for, so set cannot overrun the buffer and an
    // empty chunk cannot keep the loop going. For 1025 bytes the sizes are 1024 and then 1.
    if (chunk.length !== Math.min(chunkSize, left))
      device.fail('Failure_DataError', 'Invalid size of data chunk');
    data.set(chunk, read);
    read += chunk.length;
    // Comes after the size check, so that a request without data returns at once but may not carry
    // a stray chunk.
    if (read === length) return data;
    const data_length = Math.min(chunkSize, length - read);
    chunk = (await device.ask('EthereumTxRequest', { data_length }, 'EthereumTxAck')).message.data_chunk;
  }
};

/** A token's transfer of an amount to an address. */
const readTransfer = (data: Uint8Array) =>
  data.length === 68 && bytesToHex(data.slice(0, 16)) === `a9059cbb${'00'.repeat(12)}`
    ? { receiver: data.slice(16, 36), amount: number(data.slice(36)) }
    : undefined;

const confirm = async (
  device: Conversation,
  to: Uint8Array,
  value: Uint8Array,
  data: Uint8Array,
  fee: bigint,
): Promise<void> => {
  // A transfer call has 4 selector bytes, 12 zero bytes, 20 of the receiver and 32 of the amount,
  // 68 in all. Without a receiver the data is contract code, so it is not read as a call.
  const transfer = to.length ? readTransfer(data) : undefined;
  const receiver = transfer?.receiver ?? to;
  // The token's decimals are not known here, so its amount is shown in the smallest unit.
  const amount = transfer
    ? `${transfer.amount} of token ${bytesToHex(to)}`
    : `${formatEther(number(value))} ETH`;
  // For a token transfer the goal is the address inside the data, as the transaction itself goes
  // to the token's contract.
  const goal = receiver.length ? getAddress(bytesToHex(receiver)) : 'new contract';
  await device.confirm('ButtonRequest_ConfirmOutput', `Send ${amount}`, `to ${goal}`);
  // A recognised transfer has already been shown in readable form. Other data is shown by its
  // length and first 32 bytes.
  if (data.length && !transfer) {
    await device.confirm(
      'ButtonRequest_ConfirmOutput',
      `Data, ${data.length} bytes`,
      bytesToHex(data.slice(0, 32)),
    );
  }
  await device.confirm('ButtonRequest_SignTx', 'Really send?', `Maximum fee ${formatEther(fee)} ETH`);
};

/** Both forms differ only in their fees, and in what is hashed around them. */
const sign = async (
  device: Conversation,
  request: Fields,
  gasPrice: string,
  toHash: (to: Uint8Array, data: Uint8Array) => Uint8Array,
) => {
  const cheat = device.takeCheat();
  const to = readReceiver(device, request.to);
  const value = readQuantity(device, request, 'value');
  // The most that gas can cost, in wei: a price of 5 and a limit of 6 give 30.
  const fee =
    number(readQuantity(device, request, gasPrice)) * number(readQuantity(device, request, 'gas_limit'));
  const data = await readData(device, request);
  if (to.length === 0 && data.length === 0) device.fail('Failure_DataError', 'Contract without data');
  const path: number[] = request.address_n ?? [];
  const wallet = await openWallet(device);
  await confirm(device, to, value, data, fee);
  // The key cheat signs with a neighbouring key, index 0 becoming 1 and 1 becoming 0, after the
  // prompts have shown the request as it came.
  const key = wallet(cheat === 'key' ? [...path.slice(0, -1), path.at(-1)! ^ 1] : path);
  // The output cheat signs for a receiver derived from the requested one, so the signature no
  // longer matches what was confirmed.
  const hash = keccak_256(toHash(cheat === 'output' ? keccak_256(to).slice(-20) : to, data));
  const signature = secp256k1.sign(hash, key.privateKey!, { prehash: false, format: 'recovered' });
  // The recovered format is 1 byte of parity, then 32 of r and 32 of s.
  return {
    parity: signature[0]!,
    signature_r: signature.slice(1, 33),
    signature_s: signature.slice(33),
  };
};

const rlp = (items: RlpStructuredDataish): Uint8Array => hexToBytes(encodeRlp(items).slice(2));

/** The largest id whose signatures fit the answer's 32-bit field; above, the host has to add it. */
const maxChainId = BigInt(((0xffffffff - 36) >> 1) >>> 0);

export const ethereumSignTx: Method = async (device, request) => {
  const chainId = toBigInt(request.chain_id);
  const quantity = (name: string) => readQuantity(device, request, name);
  const { parity, ...signature } = await sign(device, request, 'gas_price', (to, data) =>
    rlp([
      ...(request.tx_type == null ? [] : [toBeArray(request.tx_type)]),
      quantity('nonce'),
      quantity('gas_price'),
      quantity('gas_limit'),
      to,
      quantity('value'),
      data,
      ...(chainId ? [toBeArray(chainId), none, none] : []),
    ]),
  );
  // Without a chain id the answer is 27 or 28. With one, the id is folded in as EIP-155 defines:
  // chain 1 gives 37 or 38.
  const offset = chainId > maxChainId ? 0 : chainId ? Number(chainId) * 2 + 35 : 27;
  return { type: 'EthereumTxRequest', message: { ...signature, signature_v: parity + offset } };
};

export const ethereumSignTxEIP1559: Method = async (device, request) => {
  if (!isAtLeast(device.firmware, [1, 10, 4], [2, 4, 2])) {
    device.fail('Failure_UnexpectedMessage', 'Unexpected message');
  }
  const quantity = (name: string) => readQuantity(device, request, name);
  // Built before sign starts, so a malformed address in the list is refused before any data is
  // asked for or shown.
  const accessList = (request.access_list ?? []).map((entry: Fields) => [
    readReceiver(device, entry.address),
    entry.storage_keys ?? [],
  ]);
  // The fee limit is passed as the price, so the confirmed fee is an upper bound. The type byte 2
  // stands before the RLP list, not inside it.
  const { parity, ...signature } = await sign(device, request, 'max_gas_fee', (to, data) =>
    concatBytes(
      Uint8Array.of(2),
      rlp([
        toBeArray(toBigInt(request.chain_id)),
        quantity('nonce'),
        quantity('max_priority_fee'),
        quantity('max_gas_fee'),
        quantity('gas_limit'),
        to,
        quantity('value'),
        data,
        accessList,
      ]),
    ),
  );
  return { type: 'EthereumTxRequest', message: { ...signature, signature_v: parity } };
};
