/** A message by the field names of the schema, with bytes as hexadecimal text and enums by name. */
// biome-ignore lint/suspicious/noExplicitAny: the schema, read at run time, says which field holds what
export type MessageObject = Record<string, any>;
