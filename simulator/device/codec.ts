import { readFileSync } from 'node:fs';
import protobuf from 'protobufjs/light.js';
import type { DeviceMessage } from './conversation.ts';

const SCHEMA = new URL('../../connect/public/data/messages/messages.json', import.meta.url);
const HEADER_SIZE = 6;

type Fields = DeviceMessage['message'];

const root = readSchema();
const typeIds = root.lookupEnum('MessageType').values;
const names = new Map(Object.entries(typeIds).map(([name, id]) => [id, name.replace('MessageType_', '')]));

function readSchema(): protobuf.Root {
  const schema = JSON.parse(readFileSync(SCHEMA, 'utf8'));
  // Without it the library reads the definitions by the rules of newer schemas.
  for (const definition of Object.values<{ edition?: string }>(schema.nested)) definition.edition = 'proto2';
  const parsed = protobuf.Root.fromJSON(schema);
  parsed.resolveAll();
  return parsed;
}

/** The frame of a message: its type id in 2 bytes, the payload's length in 4, the payload. */
export function encodeMessage({ type, message }: DeviceMessage): Buffer {
  const definition = root.lookupType(type);
  const payload = definition.encode(definition.fromObject(writable(message) as Fields)).finish();
  const header = Buffer.alloc(HEADER_SIZE);
  header.writeUInt16BE(typeIds[`MessageType_${type}`]!, 0);
  header.writeUInt32BE(payload.length, 2);
  return Buffer.concat([header, payload]);
}

/** Gives bytes as bytes, enums by name, 64-bit numbers as decimal text; absent fields have the schema's default. */
export function decodeMessage(frame: Buffer): DeviceMessage {
  const type = names.get(frame.readUInt16BE(0));
  if (!type) throw new Error('unknown message type');
  const definition = root.lookupType(type);
  const decoded = definition.decode(frame.subarray(HEADER_SIZE));
  const message = definition.toObject(decoded, { enums: String, longs: String, arrays: true });
  setDefaults(definition, message);
  return { type, message };
}

/** The library takes 64-bit numbers as text. */
function writable(value: unknown): unknown {
  if (typeof value === 'bigint') return value.toString();
  if (Array.isArray(value)) return value.map(writable);
  if (value === null || typeof value !== 'object' || value instanceof Uint8Array) return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, writable(field)]));
}

function setDefaults(definition: protobuf.Type, message: Fields): void {
  for (const field of definition.fieldsArray) {
    const value = message[field.name];
    if (value === undefined) {
      if (field.options?.default !== undefined) message[field.name] = field.options.default;
    } else if (field.resolvedType instanceof protobuf.Type) {
      for (const item of field.repeated ? value : [value]) setDefaults(field.resolvedType, item);
    }
  }
}
