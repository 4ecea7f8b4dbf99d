/*
 * Loads the message schema into this project's reader and into protobufjs, so that tests can hold
 * one against the other. `fromPeer` and `toPeer` translate between the two shapes of a message,
 * field by field and recursively, with field descriptions cached by type. `randomMessage` makes
 * input in this project's shape: bytes as hex, single enum values as names and large integers as
 * text.
 */
import { readFileSync } from 'node:fs';
import protobufjs from 'protobufjs';
import { parseConfigure } from '../lowlevel/protobuf/index.ts';
import type { MessageObject } from '../MessageObject.ts';
import { bytesToHex } from '../utils/hex.ts';
import type { Random } from './random.ts';

export const schema = readFileSync(
  new URL('../../connect/public/data/messages/messages.json', import.meta.url),
  'utf8',
);

export const root = parseConfigure(schema);

/** The same schema in another library, which takes the older rules only where they are asked for. */
const definitions = Object.entries(JSON.parse(schema).nested as Record<string, protobufjs.IType>);
/**
 * `resolveAll` fills in `resolvedType`, by which the code below tells messages and enums from
 * plain fields.
 */
export const peer = protobufjs.Root.fromJSON({
  nested: Object.fromEntries(
    definitions.map(([name, definition]) => [name, { ...definition, edition: 'proto2' }]),
  ),
}).resolveAll();

/**
 * Enums stand in the same list but have no `fields`, so they drop out here.
 */
export const messageNames = definitions
  .filter(([, definition]) => 'fields' in definition)
  .map(([name]) => name);

const isMessage = (type: unknown): type is protobufjs.Type => type instanceof protobufjs.Type;
const isEnum = (type: unknown): type is protobufjs.Enum => type instanceof protobufjs.Enum;

/** What the conversions below ask of a field, looked up once: they are measured too. */
const describe = ({ name, repeated, resolvedType, type }: protobufjs.Field) => ({
  name,
  repeated,
  isBytes: type === 'bytes',
  isLong: type.endsWith('64'),
  message: isMessage(resolvedType) ? resolvedType : undefined,
  values: isEnum(resolvedType) ? resolvedType : undefined,
});

type Field = ReturnType<typeof describe>;

/**
 * Keyed by the type object itself; entries stay for the whole run, which works because the schema
 * doesn't change after loading.
 */
const fieldsByType = new Map<protobufjs.Type, Field[]>();

const fieldsOf = (type: protobufjs.Type) => {
  const known = fieldsByType.get(type);
  if (known) return known;
  const fields = type.fieldsArray.map(describe);
  fieldsByType.set(type, fields);
  return fields;
};

/** Whole numbers of 64 bits come as objects: exact ones are wanted as numbers, the others as text. */
const fromLong = (value: { toString(): string }) => {
  // 2 ** 53 - 1 comes back as a number, but 2 ** 53 as the text "9007199254740992", since
  // neighbouring integers share one number from there on.
  const number = Number(value);
  return Number.isSafeInteger(number) ? number : value.toString();
};

/**
 * Enum values pass through unchanged, so a repeated enum keeps its numbers; only a single one is
 * turned into its name, in fromPeer.
 */
const valueFromPeer = ({ isBytes, isLong, message }: Field, value: MessageObject) => {
  if (isBytes) return bytesToHex(value as Uint8Array);
  if (message) return fromPeer(message, value);
  return isLong ? fromLong(value) : value;
};

/** What the other library has read, in the form of our message objects. */
export const fromPeer = (type: protobufjs.Type, message: MessageObject = {}): MessageObject => {
  const data: MessageObject = {};
  for (const field of fieldsOf(type)) {
    const { name, repeated, values } = field;
    // protobufjs keeps default values on the prototype, so a plain read would make an absent field
    // look present.
    const value = Object.hasOwn(message, name) ? message[name] : undefined;
    // Absence has a form for each kind: an empty list, undefined for an enum, a nested object
    // whose own fields are absent, and null for the rest.
    if (repeated) data[name] = value?.map((item: MessageObject) => valueFromPeer(field, item)) ?? [];
    else if (values) data[name] = values.valuesById[value];
    else if (field.message) data[name] = fromPeer(field.message, value);
    else data[name] = value === undefined ? null : valueFromPeer(field, value);
  }
  return data;
};

const valueToPeer = ({ isBytes, message, values }: Field, value: never) => {
  if (isBytes) return Buffer.from(value, 'hex');
  if (message) return toPeer(message, value);
  // Single enums arrive as names and are looked up; repeated ones are numbers already.
  return values && typeof value === 'string' ? values.values[value] : value;
};

/** One of our message objects, in the form that the other library takes. */
export const toPeer = (type: protobufjs.Type, data: MessageObject): MessageObject => {
  const message: MessageObject = {};
  for (const field of fieldsOf(type)) {
    const value = data[field.name];
    // Null means absent, as in the results of fromPeer, so those can be passed in here again.
    if (value === undefined || value === null) continue;
    message[field.name] = field.repeated
      ? value.map((item: never) => valueToPeer(field, item))
      : valueToPeer(field, value as never);
  }
  return message;
};

/**
 * 127 and 128 lie on either side of the step from one to two bytes on the wire. What is beyond 2
 * ** 53 - 1 in either direction is written as text, the form that fromLong gives.
 */
const integers = {
  uint32: [0, 1, 127, 128, 2 ** 31, 2 ** 32 - 1],
  sint32: [0, -1, 64, -(2 ** 31), 2 ** 31 - 1],
  uint64: [0, 300, 2 ** 32, 2 ** 53 - 1, '9007199254740992', '18446744073709551615'],
  sint64: [0, -1, 2 ** 40, 1 - 2 ** 53, '-9007199254740993', '-9223372036854775808', '9223372036854775807'],
};

/** A message with its required fields, most of the others, and values from the edges of their kinds. */
export const randomMessage = (type: protobufjs.Type, random: Random, depth = 0): MessageObject => {
  const create = ({ resolvedType, type: kind, repeated }: protobufjs.Field) => {
    if (isMessage(resolvedType)) return randomMessage(resolvedType, random, depth + 1);
    if (isEnum(resolvedType)) {
      return random.pick<string | number>(
        repeated ? Object.values(resolvedType.values) : Object.keys(resolvedType.values),
      );
    }
    if (kind === 'bool') return random.chance(0.5);
    if (kind === 'string') return random.pick(['', 'label', 'Příliš žluťoučký kůň 🐎', 'x'.repeat(200)]);
    if (kind === 'bytes') return Buffer.from(random.bytes(random.pick([0, 1, 32, 150]))).toString('hex');
    // The table has to name every other kind that the schema uses: for a missing one `pick` would
    // get undefined and throw.
    return random.pick<string | number>(integers[kind as keyof typeof integers]);
  };
  // Optional message fields end at depth 3, which bounds the recursion through them; required ones
  // are created at any depth.
  const wanted = type.fieldsArray.filter(
    (field) => field.required || random.chance(isMessage(field.resolvedType) && depth > 2 ? 0 : 0.7),
  );
  return Object.fromEntries(
    wanted.map((field) => [
      field.name,
      field.repeated ? Array.from({ length: random.below(4) }, () => create(field)) : create(field),
    ]),
  );
};
