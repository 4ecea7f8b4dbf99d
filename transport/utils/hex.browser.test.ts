/*
 * Sends hexadecimal fields through encoding and decoding in a browser, including malformed text.
 */
import { expect, test } from 'vitest';
import schema from '../../connect/public/data/messages/messages.json';
import { protobuf, protocol } from '../index.ts';

// Pages turn bytes into text by other means than Node does.
test('messages go and come in a page', () => {
  const root = protobuf.parseConfigure(schema);
  const data = { tx: { extra_data_chunk: '00Ff' } };
  const frame = protocol.buildOne(root, 'TxAckPrevExtraData', data);
  // Type 22 takes two bytes and length 6 four; then tag 10 wraps four bytes: tag 0x42, length 2,
  // and the data.
  expect([...frame]).toEqual([0, 22, 0, 0, 0, 6, 10, 4, 0x42, 2, 0, 255]);
  expect(protocol.receiveOne(root, '002400000004' + '0A02AB0f')).toEqual({
    type: 'EntropyAck',
    message: { entropy: 'ab0f' },
  });
  // Eleven digits leave half a byte.
  expect(() => protocol.receiveOne(root, '00240000000')).toThrow();
  expect(() => protocol.buildOne(root, 'EntropyAck', { entropy: 'abc' })).toThrow(
    'entropy: hexadecimal text expected',
  );
});
