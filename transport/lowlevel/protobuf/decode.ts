/*
 * Turns the bytes of one message into a plain record, following its definition from the schema.
 * decode starts readRecord on a blank record, and readRecord comes back to itself through
 * readField and readMessage for nested messages, all on one reader whose position moves forward.
 * Fields that haven't come keep their blank value, save single nested messages, which get a shared
 * frozen record at the end.
 */
import { WireType } from '@bufbuild/protobuf/wire';
import type { MessageObject } from '../../MessageObject.ts';
import { type Field, type MessageType, unresolved } from './parseConfigure.ts';
import { Reader } from './Reader.ts';

/** Deeper than any message of the protocol, and far from the end of the stack. */
const MAX_DEPTH = 100;

const blankRecord = ({ blank, repeated }: MessageType): MessageObject => {
  const record: MessageObject = { ...blank };
  // Each record needs lists of its own, since values are pushed into them.
  for (const { name } of repeated) record[name] = [];
  return record;
};

/** One record for every message that didn't come: readers find it and test its fields. */
const emptyRecord = (Message: MessageType): MessageObject | null => {
  // Here undefined means not made yet, and null that it is being made further up.
  if (Message.empty === undefined) {
    // A message that can hold itself ends here.
    Message.empty = null;
    const record = blankRecord(Message);
    for (const { name, message } of Message.messages) record[name] = emptyRecord(message!);
    // Object.freeze isn't deep, so the lists are frozen one by one.
    for (const { name } of Message.repeated) Object.freeze(record[name]);
    Message.empty = Object.freeze(record);
  }
  return Message.empty;
};

const readMessage = (reader: Reader, Message: MessageType, depth: number, earlier?: MessageObject | null) => {
  const length = reader.size();
  // The shared empty record is frozen and can't take a later piece, so a blank one takes its
  // place.
  const record = earlier && earlier !== Message.empty ? earlier : blankRecord(Message);
  return readRecord(reader, Message, reader.pos + length, depth + 1, record);
};

const readItem = (reader: Reader, { scalar, message }: Field, depth: number) => {
  if (scalar) return scalar.read(reader);
  return message ? readMessage(reader, message, depth) : reader.int32();
};

const readPacked = (reader: Reader, field: Field, list: unknown[], depth: number) => {
  const length = reader.size();
  const end = reader.pos + length;
  while (reader.pos < end) list.push(readItem(reader, field, depth));
  // An item may run past the end: a length of 1 before the bytes 80 01 leaves the position one too
  // far.
  if (reader.pos !== end) throw new RangeError(`${field.name} is cut off`);
};

/** Returns false for a value of another wire type, which is passed over like an unknown field. */
const readField = (
  reader: Reader,
  field: Field,
  wireType: WireType,
  record: MessageObject,
  depth: number,
) => {
  const { name, rule, scalar, message, values } = field;
  // A type that the schema lacks fails here, when a value comes, not while the schema is read.
  if (!scalar && !message && !values) throw unresolved(field);
  if (rule === 'repeated') {
    if (wireType === field.wireType) record[name].push(readItem(reader, field, depth));
    else if (wireType === WireType.LengthDelimited) readPacked(reader, field, record[name], depth);
    else return false;
    return true;
  }
  if (wireType !== field.wireType) return false;
  if (scalar) record[name] = scalar.read(reader);
  // A message that comes in pieces is one message.
  else if (message) record[name] = readMessage(reader, message, depth, record[name]);
  else record[name] = values!.names.get(reader.int32()) ?? record[name];
  return true;
};

const readRecord = (
  reader: Reader,
  Message: MessageType,
  end: number,
  depth: number,
  record: MessageObject,
) => {
  // The outermost message has depth 0, so 100 levels below it pass and the next one fails.
  if (depth > MAX_DEPTH) throw new RangeError(`${Message.name} is nested too deeply`);
  while (reader.pos < end) {
    const [id, wireType] = reader.tag();
    const field = Message.byId.get(id);
    if (!field || !readField(reader, field, wireType, record, depth)) reader.skip(wireType, id);
  }
  if (reader.pos !== end) throw new RangeError(`${Message.name} is cut off`);
  // Checked before the empty records are filled in, which would hide a required message that
  // hasn't come.
  for (const { name } of Message.required) {
    if (record[name] === null || record[name] === undefined) {
      throw new Error(`${Message.name} lacks the required ${name}`);
    }
  }
  for (const { name, message } of Message.messages) {
    if (record[name] === null) record[name] = emptyRecord(message!);
  }
  return record;
};

export const decode = (Message: MessageType, bytes: Uint8Array): MessageObject =>
  readRecord(new Reader(bytes), Message, bytes.length, 0, blankRecord(Message));
