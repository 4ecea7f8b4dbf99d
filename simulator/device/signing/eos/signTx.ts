import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Conversation, DeviceMessage, Method } from '../../conversation.ts';
import { bytes, type Check, checkFields, each, positive, record } from '../checkFields.ts';
import { standInHash } from '../standInHash.ts';
import { openWallet } from '../wallet.ts';
import { encodeEos } from './getPublicKey.ts';

type Fields = DeviceMessage['message'];

const chunkSize = 2048;

const letters = '.12345abcdefghijklmnopqrstuvwxyz';

/** Names travel as numbers, five bits a letter from the top. */
const readName = (value: unknown): string => {
  const bits = BigInt(value as string)
    .toString(2)
    .padStart(64, '0');
  const codes = Array.from({ length: 13 }, (_, i) => Number.parseInt(bits.slice(5 * i, 5 * i + 5), 2));
  return codes
    .map((code) => letters[code])
    .join('')
    .replace(/\.+$/, '');
};

const quantity = record({
  symbol: (value) => {
    const text = Buffer.from(
      BigInt(value as string)
        .toString(16)
        .padStart(16, '0'),
      'hex',
    ).reverse();
    return text[0]! <= 18 && /^[A-Z]{1,7}\0*$/.test(text.toString('latin1', 1));
  },
});

const authority = record({
  threshold: positive,
  keys: each(record({ type: (value) => value === 0, key: bytes(33), weight: positive })),
  accounts: each(record({ weight: positive })),
});

/** The actions that the device shows in its own words; each name has its own field. */
const actions: Record<string, [field: string, checks: Record<string, Check>]> = {
  transfer: ['transfer', { quantity }],
  delegatebw: ['delegate', { net_quantity: quantity, cpu_quantity: quantity }],
  undelegatebw: ['undelegate', { net_quantity: quantity, cpu_quantity: quantity }],
  buyram: ['buy_ram', { quantity }],
  buyrambytes: ['buy_ram_bytes', { bytes: positive }],
  sellram: ['sell_ram', { bytes: positive }],
  voteproducer: ['vote_producer', { producers: (list) => (list as unknown[]).length <= 30 }],
  refund: ['refund', {}],
  updateauth: ['update_auth', { auth: authority }],
  deleteauth: ['delete_auth', {}],
  linkauth: ['link_auth', {}],
  unlinkauth: ['unlink_auth', {}],
  newaccount: ['new_account', { owner: authority, active: authority }],
};

const payloads = [...Object.values(actions).map(([field]) => field), 'unknown'];

const askAction = async (device: Conversation, data_size?: number): Promise<Fields> => {
  const { message } = await device.ask('EosTxActionRequest', { data_size }, 'EosTxActionAck');
  const present = payloads.filter((field) => message[field] != null);
  if (present.length !== 1) device.fail('Failure_DataError', 'Exactly one payload is wanted');
  if (!message.common.authorization?.length) device.fail('Failure_DataError', 'Action without authorization');
  return message;
};

/** Data that the device can't explain comes in chunks; the answer names what is still to come. */
const readUnknown = async (device: Conversation, first: Fields): Promise<Uint8Array> => {
  const size: number = first.unknown.data_size;
  const data = new Uint8Array(size);
  let action = first;
  for (let read = 0; ; ) {
    const chunk: Uint8Array = action.unknown?.data_chunk ?? new Uint8Array();
    if (action.unknown?.data_size !== size || chunk.length !== Math.min(chunkSize, size - read)) {
      device.fail('Failure_DataError', 'Invalid size of data chunk');
    }
    data.set(chunk, read);
    read += chunk.length;
    if (read >= size) return data;
    action = await askAction(device, size - read);
  }
};

export const eosSignTx: Method = async (device, request) => {
  checkFields(
    device,
    { chain_id: bytes(32), num_actions: positive, header: (header) => header != null },
    request,
  );
  const key = (await openWallet(device))(request.address_n ?? []);
  const received: Fields[] = [request];
  for (let i = 0; i < request.num_actions; i += 1) {
    const action = await askAction(device);
    const name = readName(action.common.name);
    const [field, checks] = actions[name] ?? ['unknown', {}];
    if (action[field] == null) device.fail('Failure_DataError', `Invalid payload of ${name}`);
    checkFields(device, checks, action[field]);
    received.push(field === 'unknown' ? { ...action, unknown: await readUnknown(device, action) } : action);
    await device.confirm('ButtonRequest_ConfirmOutput', `${name} by ${readName(action.common.account)}`);
  }
  await device.confirm('ButtonRequest_SignTx', 'Sign transaction?');
  const signature = secp256k1.sign(standInHash(...received), key.privateKey!, {
    prehash: false,
    format: 'recovered',
  });
  signature[0]! += 31;
  return { type: 'EosSignedTx', message: { signature: encodeEos('SIG_K1_', signature, 'K1') } };
};
