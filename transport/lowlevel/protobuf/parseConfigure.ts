import { WireType } from '@bufbuild/protobuf/wire';
import type { MessageObject } from '../../MessageObject.ts';
import { type Scalar, scalars } from './scalars.ts';

export interface EnumType {
  numbers: Map<string, number>;
  names: Map<number, string>;
}

/** One of `scalar`, `values` and `message` is set, or none when the schema lacks the field's type. */
export interface Field {
  name: string;
  id: number;
  rule?: 'required' | 'repeated';
  scalar?: Scalar;
  values?: EnumType;
  message?: MessageType;
  wireType: WireType;
  /** What stands before each value on the wire: number and wire type. */
  tag: number;
}

export const unresolved = ({ name, rule }: Field) =>
  new Error(`case not handled${rule === 'repeated' ? ' for repeated key' : ''}: ${name}`);

export class MessageType {
  readonly name: string;
  /** The type id of a message that has none in the enum MessageType. */
  readonly wireType?: number;
  fields: Field[] = [];
  byId = new Map<number, Field>();
  byName = new Map<string, Field>();
  /** As `fields`, in the order in which they are written. */
  byNumber: Field[] = [];
  required: Field[] = [];
  repeated: Field[] = [];
  messages: Field[] = [];
  /** What a record holds when no field has come. */
  blank: Record<string, null | undefined> = {};
  /** What stands for a message that hasn't come; made by the first that needs it. */
  empty?: Readonly<MessageObject> | null;

  constructor(name: string, wireType?: number) {
    this.name = name;
    this.wireType = wireType;
  }

  setFields(fields: Field[]) {
    this.fields = fields;
    this.byId = new Map(fields.map((field) => [field.id, field]));
    this.byName = new Map(fields.map((field) => [field.name, field]));
    this.byNumber = fields.toSorted((a, b) => a.id - b.id);
    this.required = fields.filter(({ rule }) => rule === 'required');
    this.repeated = fields.filter(({ rule }) => rule === 'repeated');
    this.messages = fields.filter(({ rule, message }) => message && rule !== 'repeated');
    this.blank = Object.fromEntries(fields.map(({ name, values }) => [name, values ? undefined : null]));
  }
}

export interface Root {
  messages: Map<string, MessageType>;
  messageTypes: EnumType;
}

/** The keys of messages, enums and fields; what they hold is checked where it is read. */
interface Definition {
  fields?: unknown;
  nested?: unknown;
  options?: Record<string, unknown>;
  values?: unknown;
  type?: unknown;
  id?: unknown;
  rule?: unknown;
}
type Scope = Map<string, EnumType | MessageType>;

const MAX_FIELD_ID = 2 ** 29 - 1;

const invalid = (what: string) => new Error(`Invalid protocol schema: ${what}`);

const entriesOf = <Value = Definition>(value: unknown, where: string): [string, Value][] => {
  if (typeof value === 'object' && value !== null && !Array.isArray(value)) return Object.entries(value);
  throw invalid(`${where} is not an object`);
};

const parseEnum = (name: string, values: unknown): EnumType => {
  const entries = entriesOf<number>(values, `${name}.values`);
  const wrong = entries.find(([, number]) => !Number.isInteger(number));
  if (wrong) throw invalid(`${name}.${wrong[0]} has no number`);
  return { numbers: new Map(entries), names: new Map(entries.map(([key, number]) => [number, key])) };
};

const parseField = (name: string, definition: Definition, owner: string, scopes: Scope[]): Field => {
  const { type, id, rule } = definition ?? {};
  if (typeof type !== 'string') throw invalid(`${owner}.${name} has no type`);
  if (typeof id !== 'number' || !Number.isInteger(id) || id < 1 || id > MAX_FIELD_ID) {
    throw invalid(`${owner}.${name} has no number`);
  }
  if (rule !== undefined && rule !== 'required' && rule !== 'repeated') {
    throw invalid(`${owner}.${name} has the unknown rule ${rule}`);
  }
  const scalar = Object.hasOwn(scalars, type) ? scalars[type] : undefined;
  const found = scalar ? undefined : scopes.find((scope) => scope.has(type))?.get(type);
  const message = found instanceof MessageType ? found : undefined;
  const values = found instanceof MessageType ? undefined : found;
  const wireType = scalar?.wireType ?? (message ? WireType.LengthDelimited : WireType.Varint);
  return { name, id, rule, scalar, values, message, wireType, tag: ((id << 3) | wireType) >>> 0 };
};

/** Reads the names of one level first: fields may use any definition beside and around them. */
const parseLevel = (nested: unknown, where: string, outer: Scope[] = []): Scope => {
  const definitions = entriesOf(nested, where);
  const scope: Scope = new Map();
  for (const [name, definition] of definitions) {
    entriesOf(definition, name);
    if (definition.values) scope.set(name, parseEnum(name, definition.values));
    if (definition.fields) {
      const wireType = definition.options?.['(wire_type)'];
      scope.set(name, new MessageType(name, typeof wireType === 'number' ? wireType : undefined));
    }
  }
  for (const [name, definition] of definitions) {
    const Message = scope.get(name);
    if (!(Message instanceof MessageType)) continue;
    const scopes = [scope, ...outer];
    if (definition.nested) scopes.unshift(parseLevel(definition.nested, name, scopes));
    const fields = entriesOf(definition.fields, `${name}.fields`);
    Message.setFields(fields.map(([key, field]) => parseField(key, field, name, scopes)));
    if (Message.byId.size < fields.length) throw invalid(`${name} uses a field number twice`);
  }
  return scope;
};

/** Takes the schema document, as text or already parsed. */
export const parseConfigure = (schema: string | object): Root => {
  const document = typeof schema === 'string' ? JSON.parse(schema) : schema;
  const scope = parseLevel(document?.nested, 'nested');
  const messageTypes = scope.get('MessageType');
  if (!messageTypes || messageTypes instanceof MessageType) throw invalid('the enum MessageType is missing');
  const messages = new Map(
    [...scope].filter((entry): entry is [string, MessageType] => entry[1] instanceof MessageType),
  );
  return { messages, messageTypes };
};
