/*
 * Turns an EOS transaction into device messages and sends them piece by piece. First validate
 * converts the header and all actions into a ValidTransaction, so bad input fails before the
 * device is involved. Then signTx announces the number of actions and lets the device's requests
 * set the pace: answer picks the next part, a whole action or a chunk of raw data. The last part
 * is answered by the signature instead of another request.
 */
import type { DeviceCommands, MessageInput, Messages } from '../../../device/index.ts';
import type { Payload } from '../../../message/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import {
  serializeAsset,
  serializeData,
  serializeExpiration,
  serializeKey,
  serializeName,
} from './serialize.ts';

export interface EosAction {
  account: string;
  name: string;
  authorization: { actor: string; permission: string }[];
  /** The fields of an action that the device knows, or the serialised data of any other. */
  data?: string | Record<string, Payload>;
}

export interface EosTransaction {
  chainId: string;
  header?: {
    /** Seconds since 1970, or a time. */
    expiration: number | string;
    refBlockNum: number;
    refBlockPrefix: number;
    maxNetUsageWords: number;
    maxCpuUsageMs: number;
    delaySec: number;
  };
  actions: EosAction[];
}

interface Authority {
  threshold: number;
  keys: { weight: number; key: string }[];
  accounts: { weight: number; permission: EosAction['authorization'][number] }[];
  waits: { wait_sec: number; weight: number }[];
}

type Ack = MessageInput<'EosTxActionAck'>;

/**
 * Serves both an action's own authorization and the accounts within an authority, so the two are
 * encoded alike.
 */
const serializePermission = ({ actor, permission }: EosAction['authorization'][number]) => ({
  actor: serializeName(actor),
  permission: serializeName(permission),
});

/**
 * One key with a wrong checksum makes serializeKey throw, which rejects the whole transaction
 * rather than just that key.
 */
const serializeAuthority = ({ threshold, keys, accounts, waits }: Authority) => ({
  threshold,
  keys: keys.map(({ weight, key }) => ({ weight, type: 0, key: serializeKey(key) })),
  accounts: accounts.map(({ weight, permission }) => ({ weight, account: serializePermission(permission) })),
  waits,
});

/** The actions that the device shows in its own words. */
const ACTIONS: Record<string, (data: Record<string, Payload>) => Omit<Ack, 'common'>> = {
  transfer: ({ from, to, quantity, memo }) => ({
    transfer: {
      sender: serializeName(from),
      receiver: serializeName(to),
      quantity: serializeAsset(quantity),
      memo,
    },
  }),
  // The fields read here carry the contract's names, those written the device's:
  // stake_net_quantity becomes net_quantity.
  delegatebw: ({ from, receiver, stake_net_quantity, stake_cpu_quantity, transfer }) => ({
    delegate: {
      sender: serializeName(from),
      receiver: serializeName(receiver),
      net_quantity: serializeAsset(stake_net_quantity),
      cpu_quantity: serializeAsset(stake_cpu_quantity),
      transfer,
    },
  }),
  undelegatebw: ({ from, receiver, unstake_net_quantity, unstake_cpu_quantity }) => ({
    undelegate: {
      sender: serializeName(from),
      receiver: serializeName(receiver),
      net_quantity: serializeAsset(unstake_net_quantity),
      cpu_quantity: serializeAsset(unstake_cpu_quantity),
    },
  }),
  buyram: ({ payer, receiver, quant }) => ({
    buy_ram: {
      payer: serializeName(payer),
      receiver: serializeName(receiver),
      quantity: serializeAsset(quant),
    },
  }),
  // Takes a plain count of bytes, which passes unchanged, while buyram takes an asset string such
  // as "1.0000 EOS" that has to be serialised.
  buyrambytes: ({ payer, receiver, bytes }) => ({
    buy_ram_bytes: { payer: serializeName(payer), receiver: serializeName(receiver), bytes },
  }),
  sellram: ({ account, bytes }) => ({ sell_ram: { account: serializeName(account), bytes } }),
  // The producers keep the order they were given in. The index that map also passes is ignored, as
  // serializeName takes one argument.
  voteproducer: ({ voter, proxy, producers }) => ({
    vote_producer: {
      voter: serializeName(voter),
      proxy: serializeName(proxy),
      producers: producers.map(serializeName),
    },
  }),
  refund: ({ owner }) => ({ refund: { owner: serializeName(owner) } }),
  updateauth: ({ account, permission, parent, auth }) => ({
    update_auth: {
      account: serializeName(account),
      permission: serializeName(permission),
      parent: serializeName(parent),
      auth: serializeAuthority(auth),
    },
  }),
  deleteauth: ({ account, permission }) => ({
    delete_auth: { account: serializeName(account), permission: serializeName(permission) },
  }),
  linkauth: ({ account, code, type, requirement }) => ({
    link_auth: {
      account: serializeName(account),
      code: serializeName(code),
      type: serializeName(type),
      requirement: serializeName(requirement),
    },
  }),
  unlinkauth: ({ account, code, type }) => ({
    unlink_auth: {
      account: serializeName(account),
      code: serializeName(code),
      type: serializeName(type),
    },
  }),
  // Both authorities are required: serializeAuthority reads the keys and accounts of each and
  // throws when one is absent.
  newaccount: ({ creator, name, owner, active }) => ({
    new_account: {
      creator: serializeName(creator),
      name: serializeName(name),
      owner: serializeAuthority(owner),
      active: serializeAuthority(active),
    },
  }),
};

const serializeAction = ({ account, name, authorization, data = {} }: EosAction): Ack => {
  const common = {
    account: serializeName(account),
    name: serializeName(name),
    authorization: authorization.map(serializePermission),
  };
  // An own-property check, because a plain lookup of a name such as "constructor" would find a
  // function inherited from Object. Actions in the table need their fields as an object: on a
  // string those fields are undefined, and serializeName throws.
  if (Object.hasOwn(ACTIONS, name)) {
    return { common, ...ACTIONS[name]!(data as Record<string, Payload>) };
  }
  // An action without data has the default {} here and goes out with its common part alone.
  if (typeof data !== 'string') return { common };
  // Two digits make a byte, so "0a0b" gives a data_size of 2. Odd or non-hexadecimal input throws.
  return { common, unknown: serializeData(data) };
};

export interface ValidTransaction {
  chain_id: string;
  header: MessageInput<'EosSignTx'>['header'];
  /**
   * In the order of the transaction's actions, which is the order signTx sends them in.
   */
  ack: Ack[];
}

export const validate = (transaction: EosTransaction): ValidTransaction => {
  // Looks at the outer shape only; what is inside the actions is checked by the serialisers as
  // they convert it.
  validateParams(transaction, [
    { name: 'chainId', type: 'string', obligatory: true },
    { name: 'header', type: 'object' },
    { name: 'actions', type: 'array', obligatory: true },
  ]);
  const { chainId, header, actions } = transaction;
  // The header is optional and stays undefined when absent. When present, its expiration alone is
  // converted, and the other fields are just renamed.
  return {
    chain_id: chainId,
    header: header && {
      expiration: serializeExpiration(header.expiration),
      ref_block_num: header.refBlockNum,
      ref_block_prefix: header.refBlockPrefix,
      max_net_usage_words: header.maxNetUsageWords,
      max_cpu_usage_ms: header.maxCpuUsageMs,
      delay_sec: header.delaySec,
    },
    ack: actions.map(serializeAction),
  };
};

/** Bytes. */
const CHUNK = 2048;

/** What the device gets of an action, given how many bytes of its data it still wants, and whether that's all. */
const answer = (action: Ack, wanted: number): [part: Ack, isComplete: boolean] => {
  // An action the device knows fits in one message, so the wanted count plays no part.
  if (!action.unknown) return [action, true];
  const { data_size, data_chunk } = action.unknown;
  // The device names what is still missing, not an offset. For 5000 bytes the first request wants
  // 0 and gets bytes 0 to 2047; then 2952 wanted gives a start of 2048, and 904 wanted gives 4096,
  // where 4096 + 2048 covers the rest and the action is complete.
  const start = wanted ? data_size - wanted : 0;
  // Offsets are doubled because the data is hexadecimal text. If the device wants more than the
  // data holds, start is negative, and slice would count from the end, so no chunk is sent.
  const chunk = start < 0 ? undefined : (data_chunk as string).slice(2 * start, 2 * (start + CHUNK));
  return [{ ...action, unknown: { data_size, data_chunk: chunk } }, start + CHUNK >= data_size];
};

export const signTx = async (
  commands: DeviceCommands,
  address_n: number[],
  { chain_id, header, ack: actions }: ValidTransaction,
): Promise<Messages['EosSignedTx']> => {
  const head = { address_n, chain_id, header, num_actions: actions.length };
  let { message: request } = await commands.typedCall('EosSignTx', 'EosTxActionRequest', head);
  // A copy, since shift would otherwise empty the caller's ValidTransaction.
  const rest = [...actions];
  for (;;) {
    const [part, isComplete] = answer(rest[0]!, request.data_size ?? 0);
    // An action stays at the head of the queue until its last chunk, so the next request continues
    // the same data.
    if (isComplete) rest.shift();
    // The expected reply type must be known before the call: once the queue is empty, this part is
    // the last one and the device answers with the signature. With two known actions, the first
    // goes out below and the second here.
    if (!rest.length) return (await commands.typedCall('EosTxActionAck', 'EosSignedTx', part)).message;
    request = (await commands.typedCall('EosTxActionAck', 'EosTxActionRequest', part)).message;
  }
};
