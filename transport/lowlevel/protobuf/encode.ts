import { BinaryWriter } from '@bufbuild/protobuf/wire';
import type { MessageObject } from '../../MessageObject.ts';
import { type Field, type MessageType, unresolved } from './parseConfigure.ts';
import { wrongKind } from './scalars.ts';

/** The number of an enum's value given by name or number; undefined for a number that the enum lacks. */
const enumNumber = ({ name, rule, values }: Field, value: unknown) => {
  // Lists are taken as the device sends them: by number, whatever this schema knows.
  if (typeof value === 'number') return values!.names.has(value) || rule === 'repeated' ? value : undefined;
  const number = values!.numbers.get(value as string);
  if (number === undefined) throw wrongKind(name, 'a value of its enum');
  return number;
};

const dataOf = ({ name }: Field, value: unknown) => {
  if (typeof value === 'object' && value !== null) return value as MessageObject;
  throw wrongKind(name, 'an object');
};

const listOf = ({ name }: Field, value: unknown): unknown[] => {
  if (Array.isArray(value)) return value;
  throw wrongKind(name, 'a list');
};

const patchValue = (field: Field, value: unknown): unknown => {
  if (field.scalar) return field.scalar.patch(value, field.name);
  if (field.message) return patch(field.message, dataOf(field, value));
  if (!field.values) throw unresolved(field);
  const number = enumNumber(field, value);
  return number === undefined ? undefined : (field.values.names.get(number) ?? number);
};

/** The message's fields in the form that travels; what is null, absent or no field is left out. */
export const patch = ({ fields }: MessageType, data: MessageObject): MessageObject => {
  const result: MessageObject = {};
  for (const field of fields) {
    const value = data[field.name];
    if (value === undefined || value === null) continue;
    const patched =
      field.rule === 'repeated'
        ? listOf(field, value).map((item) => patchValue(field, item))
        : patchValue(field, value);
    if (patched !== undefined) result[field.name] = patched;
  }
  return result;
};

const writeValue = (writer: BinaryWriter, field: Field, value: unknown) => {
  if (field.scalar) field.scalar.write(writer.uint32(field.tag), value, field.name);
  else if (field.message) {
    writer.uint32(field.tag).fork();
    writeMessage(writer, field.message, dataOf(field, value));
    writer.join();
  } else {
    if (!field.values) throw unresolved(field);
    const number = enumNumber(field, value);
    if (number !== undefined) writer.uint32(field.tag).int32(number);
  }
};

const writeField = (writer: BinaryWriter, field: Field, value: unknown) => {
  if (value === undefined || value === null) return;
  if (field.rule !== 'repeated') writeValue(writer, field, value);
  else for (const item of listOf(field, value)) writeValue(writer, field, item);
};

const isInOrder = ({ byName }: MessageType, data: MessageObject) => {
  let last = 0;
  for (const name in data) {
    const id = byName.get(name)?.id ?? last;
    if (id < last) return false;
    last = id;
  }
  return true;
};

/** Writes by field number; data that is already in that order spares the look for all that it lacks. */
const writeMessage = (writer: BinaryWriter, Message: MessageType, data: MessageObject) => {
  if (isInOrder(Message, data)) {
    for (const name in data) {
      const field = Message.byName.get(name);
      if (field) writeField(writer, field, data[name]);
    }
  } else {
    for (const field of Message.byNumber) writeField(writer, field, data[field.name]);
  }
};

const MAX_SPARE = 65_536;

/** Growing a writer costs more than filling it, so the last one is kept unless a firmware image made it big. */
let spare: BinaryWriter | undefined;

export const encode = (Message: MessageType, data: MessageObject): Uint8Array => {
  const writer = spare ?? new BinaryWriter();
  // A message that fails half-way takes its writer with it.
  spare = undefined;
  writeMessage(writer, Message, data);
  const bytes = writer.finish();
  if (bytes.length <= MAX_SPARE) spare = writer;
  return bytes;
};
