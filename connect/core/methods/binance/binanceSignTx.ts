/*
 * Turns a Binance transaction into device messages and sends them for signing. validate checks the
 * parts and puts them in a fixed order under a common head; signTx announces their number, sends
 * them one by one and returns the signature that answers the last. It relies on validate for a
 * list that is never empty.
 */
import { ERRORS } from '../../../constants/index.ts';
import type { DeviceCommands, MessageInput, Messages } from '../../../device/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import { needed } from '../helpers/needed.ts';

export interface BinanceTransaction {
  chain_id: string;
  account_number?: number;
  memo?: string;
  sequence?: number;
  source?: number;
  transfer?: MessageInput<'BinanceTransferMsg'>;
  placeOrder?: {
    id?: string;
    ordertype?: number;
    price?: number;
    quantity?: number;
    sender?: string;
    side?: number;
    symbol?: string;
    timeinforce?: number;
  };
  cancelOrder?: MessageInput<'BinanceCancelMsg'>;
}

type MessageType = 'BinanceTransferMsg' | 'BinanceOrderMsg' | 'BinanceCancelMsg';

/**
 * The head lacks the path and the message count, which signTx adds when it sends it.
 */
export interface ValidTransaction {
  head: Omit<MessageInput<'BinanceSignTx'>, 'address_n' | 'msg_count'>;
  /** In the order in which the device gets them. */
  messages: { type: MessageType; fields: MessageInput<MessageType> }[];
}

export const validate = (transaction: BinanceTransaction): ValidTransaction => {
  validateParams(transaction, [
    { name: 'chain_id', type: 'string', obligatory: true },
    { name: 'account_number', type: 'number' },
    { name: 'memo', type: 'string' },
    { name: 'sequence', type: 'number' },
    { name: 'source', type: 'number' },
    { name: 'message', type: 'object' },
    { name: 'transfer', type: 'object' },
    { name: 'placeOrder', type: 'object' },
    { name: 'cancelOrder', type: 'object' },
  ]);
  const { chain_id, account_number, memo, sequence, source } = transaction;
  const { transfer, placeOrder, cancelOrder } = transaction;
  const messages: ValidTransaction['messages'] = [];

  // The order is transfer, order, cancel, whatever the order of the keys in the input. A
  // transaction may hold several of them.
  if (transfer) {
    validateParams(transfer, needed('array', 'inputs', 'outputs'));
    messages.push({ type: 'BinanceTransferMsg', fields: transfer });
  }
  if (placeOrder) {
    validateParams(placeOrder, [
      { name: 'id', type: 'string' },
      { name: 'ordertype', type: 'number' },
      { name: 'price', type: 'number' },
      { name: 'quantity', type: 'number' },
      { name: 'sender', type: 'string' },
      { name: 'side', type: 'number' },
    ]);
    messages.push({ type: 'BinanceOrderMsg', fields: placeOrder as MessageInput<'BinanceOrderMsg'> });
  }
  if (cancelOrder) {
    validateParams(cancelOrder, needed('string', 'refid', 'sender', 'symbol'));
    messages.push({ type: 'BinanceCancelMsg', fields: cancelOrder });
  }
  // With nothing to sign there would be no last message for signTx to end on.
  if (!messages.length) {
    throw ERRORS.invalidParameter('Transaction does not have any message');
  }

  // Absent numbers become 0, while an absent memo stays undefined.
  const head = {
    chain_id,
    account_number: account_number ?? 0,
    memo,
    sequence: sequence ?? 0,
    source: source ?? 0,
  };
  return { head, messages };
};

export const signTx = async (
  commands: DeviceCommands,
  address_n: number[],
  { head, messages }: ValidTransaction,
): Promise<Messages['BinanceSignedTx']> => {
  // The device is told beforehand how many messages follow. For a transfer and a cancel that is 2:
  // the transfer is answered by another BinanceTxRequest, the cancel by BinanceSignedTx.
  const msg_count = messages.length;
  await commands.typedCall('BinanceSignTx', 'BinanceTxRequest', { ...head, address_n, msg_count });
  // Each call waits for the one before, as the device asks for the messages in turn. The last is
  // left out since its answer has another type.
  for (const { type, fields } of messages.slice(0, -1)) {
    await commands.typedCall(type, 'BinanceTxRequest', fields);
  }
  const last = messages.at(-1)!;
  return (await commands.typedCall(last.type, 'BinanceSignedTx', last.fields)).message;
};
