/*
 * Checks the protobuf codec against fixed bytes and against a second implementation, the peer.
 * Random messages go through both, and their bytes and decoded records must agree; tables of
 * single cases then cover encoding, decoding, type ids and the reading of the schema. The two
 * helpers find a message by name in the shared root and speak hexadecimal, so that the tables can
 * state bytes as text.
 */
import { describe, expect, test } from 'vitest';
import { fromPeer, messageNames, peer, randomMessage, root, schema, toPeer } from '../../testing/peer.ts';
import { createRandom } from '../../testing/random.ts';
import * as protobuf from './index.ts';

const encode = (name: string, data: object) => {
  const { Message } = protobuf.createMessageFromName(root, name);
  return Buffer.from(protobuf.encode(Message, data)).toString('hex');
};
const decode = (name: string, hex: string) => {
  const { Message } = protobuf.createMessageFromName(root, name);
  return protobuf.decode(Message, Buffer.from(hex, 'hex'));
};

test.each(messageNames)(
  '%s survives the round trip, and another library writes and reads the same',
  (name) => {
    const random = createRandom(1);
    const type = peer.lookupType(name);
    for (let i = 0; i < 10; i++) {
      const data = randomMessage(type, random);
      const hex = encode(name, data);
      expect(hex).toBe(Buffer.from(type.encode(toPeer(type, data)).finish()).toString('hex'));
      // The decoded record also holds blanks, empty lists and empty records for what data lacks,
      // hence the looser match; the next check compares the whole record.
      expect(decode(name, hex)).toMatchObject(data);
      expect(decode(name, hex)).toEqual(fromPeer(type, type.decode(Buffer.from(hex, 'hex'))));
    }
  },
);

describe('what goes out', () => {
  // A tag is the field number times eight plus the wire type: 28 is field 5 as a varint, so 2803
  // gives it the value 3. 0a is field 1 with a length after it, so 0a0102 holds one byte, 02, the
  // view's own part of three.
  test.each([
    ['an empty text is empty bytes', 'EntropyAck', { entropy: '' }, '0a00'],
    ['hexadecimal text in any case', 'EntropyAck', { entropy: '00Ff' }, '0a0200ff'],
    ['a view into more bytes', 'EntropyAck', { entropy: Uint8Array.of(1, 2, 3).subarray(1, 2) }, '0a0102'],
    ['an array buffer', 'EntropyAck', { entropy: Uint8Array.of(7).buffer }, '0a0107'],
    ['an enum by name', 'GetAddress', { script_type: 'SPENDWITNESS' }, '2803'],
    ['an enum by number', 'GetAddress', { script_type: 3 }, '2803'],
    ['no value for a number that the enum lacks', 'GetAddress', { script_type: 99 }, ''],
    ['only the fields of the message', 'Initialize', { state: 'ab', session_id: null }, ''],
    [
      'fields by their numbers, in whatever order they are given',
      'Failure',
      { message: 'm', code: 4 },
      '08041201' + '6d',
    ],
    ['decimal text with leading zeros', 'CardanoToken', { asset_name_bytes: '', amount: '05' }, '0a001005'],
  ])('%s', (_, name, data, hex) => {
    expect(encode(name, data)).toBe(hex);
  });

  const unsafe = 'field value is not within safe integer range';
  // Some values are stopped by the codec's own checks, as 2 ** 53, the first whole number past the
  // safe range. Others pass those and are refused by the writer, as 2 ** 32 for a uint32, or
  // 18446744073709551616, one more than a uint64 holds.
  test.each([
    ['PrevOutput', { amount: 2 ** 53 }, unsafe],
    ['Features', { flags: 1.5 }, unsafe],
    ['Features', { flags: Number.NaN }, unsafe],
    ['Features', { flags: 2 ** 32 }, 'invalid uint32'],
    ['PrevOutput', { amount: '18446744073709551616' }, 'invalid'],
    ['PrevOutput', { amount: '-1' }, 'invalid'],
    ['PrevOutput', { amount: '0x10' }, 'amount: a whole number expected'],
    ['PrevOutput', { amount: '' }, 'amount: a whole number expected'],
    ['EntropyAck', { entropy: 'abc' }, 'entropy: hexadecimal text expected'],
    ['EntropyAck', { entropy: '0xab' }, 'entropy: hexadecimal text expected'],
    ['EntropyAck', { entropy: 32 }, 'entropy: hexadecimal text or bytes expected'],
    ['PinMatrixAck', { pin: 1234 }, 'pin: text expected'],
    ['ApplySettings', { use_passphrase: 'false' }, 'use_passphrase: true or false expected'],
    ['GetAddress', { script_type: 'SPENDTAPROT' }, 'script_type: a value of its enum expected'],
    ['GetAddress', { address_n: 5 }, 'address_n: a list expected'],
    ['GetAddress', { multisig: 'none' }, 'multisig: an object expected'],
  ])('%s %o is refused, and the next message is whole', (name, data, message) => {
    expect(() => encode(name, data)).toThrow(message);
    // The encoder keeps its writer between calls, so bytes left by the refused message would show
    // up here.
    expect(encode('Success', { message: 'ok' })).toBe('0a026f6b');
  });

  test('a firmware image in one piece', () => {
    const payload = createRandom(2).bytes(2_000_000);
    const { Message } = protobuf.createMessageFromName(root, 'FirmwareUpload');
    // The tag and the length stand before the payload, so only the tail is compared.
    expect(Buffer.from(protobuf.encode(Message, { payload })).subarray(-payload.length).equals(payload)).toBe(
      true,
    );
  });

  test('patch gives the fields in the form that travels', () => {
    const { Message } = protobuf.createMessageFromName(root, 'SignMessage');
    const data = { address_n: [1], message: '00ff', coin_name: null, script_type: 3, unknown: 1 };
    const { message, ...others } = protobuf.patch(Message, data);
    // Spread into an array, so that the bytes count and not the kind of view that holds them.
    expect([...message]).toEqual([0, 255]);
    expect(others).toEqual({ address_n: [1], script_type: 'SPENDWITNESS' });
  });
});

describe('what comes in', () => {
  // The tags f001 and f201 are both field 30, with wire type 0 for single values and 2 for the
  // packed list. In the message of two pieces, 0801 sets request_index to 1 and 208001 sets
  // extra_data_offset to 128; the second piece must not wipe out the first.
  test.each([
    ['no text', 'Success', '', { message: null }],
    [
      'no nested message',
      'TxRequest',
      '',
      {
        request_type: undefined,
        details: { request_index: null, tx_hash: null, extra_data_len: null, extra_data_offset: null },
        serialized: { signature_index: null, signature: null, serialized_tx: null },
      },
    ],
    [
      'a list of enum values, known or not',
      'Features',
      '100218042003f00101f00163',
      { capabilities: [1, 99] },
    ],
    ['the same list, packed', 'Features', '100218042003f201020163', { capabilities: [1, 99] }],
    [
      'an enum value that the schema lacks',
      'Failure',
      '08631200',
      { code: 'Failure_FirmwareError', message: '' },
    ],
    [
      'a nested message in two pieces',
      'TxRequest',
      '12020801120320' + '8001',
      { details: { request_index: 1, extra_data_offset: 128 } },
    ],
    ['fields that the schema lacks', 'Success', 'fa0102abcd0a0161', { message: 'a' }],
  ])('%s', (_, name, hex, message) => {
    expect(decode(name, hex)).toMatchObject(message);
  });

  // In the case that is cut off, the nested message announces 4 bytes, but its field takes 7. All
  // 7 are there, so only the check of the end finds it. nest is called while this table is built,
  // which works because function declarations are hoisted.
  test.each([
    ['a required field missing', 'EntropyAck', '', 'EntropyAck lacks the required entropy'],
    ['text longer than the message', 'Success', '0a05616263', 'premature EOF'],
    [
      'a nested message longer than the one around it',
      'TxRequest',
      '12041205aabbccddee',
      'TxRequestDetailsType is cut off',
    ],
    ['a number without end', 'Features', '10ffffffffffffffffffff', 'invalid varint'],
    [
      'a record that lies in itself without end',
      'CardanoGetNativeScriptHash',
      nest(200),
      'nested too deeply',
    ],
  ])('%s is an error', (_, name, hex, message) => {
    expect(() => decode(name, hex)).toThrow(message);
  });

  /** A native script inside a native script, and so on. */
  function nest(depth: number) {
    let inner = Buffer.from('0800', 'hex');
    for (let i = 0; i < depth; i++) {
      // Lengths from 128 on take two bytes, the low seven bits first: 130 becomes 82 01. That
      // serves up to 16,383, more than 200 layers of at most five bytes need.
      const tag = inner.length < 128 ? [inner.length] : [(inner.length & 127) | 128, inner.length >> 7];
      // The last layer gets tag 0a, field 1 of the outermost message; those within get 12, field 2
      // of a script.
      inner = Buffer.from([8, 1, i === depth - 1 ? 0x0a : 0x12, ...tag, ...inner]);
    }
    // Drops the 08 01 of the last layer, which isn't a script itself.
    return inner.subarray(2).toString('hex');
  }
});

describe('names and type ids', () => {
  // Names may share an id. The way back goes through the enum, which gives one name for a number,
  // so 22 is read as TxAck whichever of them was sent.
  test.each([
    ['Initialize', 0, 'Initialize'],
    ['Features', 17, 'Features'],
    ['TxAckInput', 22, 'TxAck'],
    ['TxAckPrevExtraData', 22, 'TxAck'],
  ])('%s travels as %i and is read as %s', (name, id, read) => {
    expect(protobuf.createMessageFromName(root, name).messageType).toBe(id);
    expect(protobuf.createMessageFromType(root, id).messageName).toBe(read);
  });

  test('a field type alone has no id, and what the schema lacks is an error', () => {
    expect(protobuf.createMessageFromName(root, 'HDNodeType').messageType).toBeUndefined();
    // Messages are kept in a Map, so a name that plain objects inherit isn't found.
    expect(() => protobuf.createMessageFromName(root, 'constructor')).toThrow('no such message: constructor');
    expect(() => protobuf.createMessageFromType(root, 999)).toThrow('no such message type: 999');
  });
});

describe('the schema', () => {
  // A small schema that parseConfigure can take, with one field to vary.
  const withField = (field: object) => ({
    nested: { MessageType: { values: { MessageType_A: 1 } }, A: { fields: { a: field } } },
  });

  test.each([
    ['{"nested": ', 'JSON'],
    ['{}', 'nested is not an object'],
    [{ nested: { A: { fields: {} } } }, 'the enum MessageType is missing'],
    [withField({ type: 'bool' }), 'A.a has no number'],
    [withField({ id: 1 }), 'A.a has no type'],
    [withField({ type: 'bool', id: 1, rule: 'optionl' }), 'A.a has the unknown rule optionl'],
  ])('%o is refused', (document, message) => {
    expect(() => protobuf.parseConfigure(document)).toThrow(message);
  });

  // Such a schema loads; the error waits until the field is written or read.
  test.each([
    [{ type: 'Lost', id: 1 }, 'case not handled: a'],
    [{ type: 'Lost', id: 1, rule: 'repeated' }, 'case not handled for repeated key: a'],
  ])('a field of a type that it lacks fails its message', (field, message) => {
    const { Message } = protobuf.createMessageFromName(protobuf.parseConfigure(withField(field)), 'A');
    expect(() => protobuf.encode(Message, { a: [1] })).toThrow(message);
    expect(() => protobuf.decode(Message, Uint8Array.of(8, 1))).toThrow(message);
  });

  test('all scalar types are known', () => {
    const known =
      'bool string bytes int32 int64 uint32 uint64 sint32 sint64 fixed32 fixed64 sfixed32 sfixed64 double float';
    expect(known.split(' ').every(protobuf.isPrimitiveField)).toBe(true);
    // Plain objects inherit toString, so a lookup that isn't limited to own keys would find it.
    expect(['HDNodeType', 'toString'].some(protobuf.isPrimitiveField)).toBe(false);
  });

  test('is read as text and parsed alike', () => {
    expect(protobuf.parseConfigure(JSON.parse(schema)).messages.size).toBe(root.messages.size);
  });
});
