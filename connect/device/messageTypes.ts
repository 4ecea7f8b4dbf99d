import type { Messages } from './messages.ts';

export type { Messages } from './messages.ts';
export type MessageName = keyof Messages;

/** What a device says about itself, as the device layer keeps it: the capabilities by name. */
export type Features = Omit<Messages['Features'], 'capabilities'> & { capabilities: string[] };

type OptionalKey<Fields> = {
  [Key in keyof Fields]-?: undefined extends Fields[Key]
    ? Key
    : null extends Fields[Key]
      ? Key
      : Fields[Key] extends unknown[]
        ? Key
        : never;
}[keyof Fields];

/** What a message is made of: bytes also as such, enums also by number, optional fields also absent. */
export type Input<Value> = Value extends (infer Item)[]
  ? Input<Item>[]
  : Value extends Record<string, never>
    ? Record<string, never>
    : Value extends object
      ? { [Key in Exclude<keyof Value, OptionalKey<Value>>]: Input<Value[Key]> } & {
          [Key in OptionalKey<Value>]?: Input<Value[Key]> | null;
        }
      : Value extends string
        ? string extends Value
          ? string | Uint8Array
          : Value | number
        : Value;

export type MessageInput<Name extends MessageName> = Input<Messages[Name]>;

type SplitNames<Names extends string> = Names extends `${infer First}|${infer Rest}`
  ? First | SplitNames<Rest>
  : Names;

/** The reply to a call that expects one of the names joined with "|". */
export type Reply<Expected extends string> = {
  [Name in SplitNames<Expected>]: {
    type: Name;
    message: Name extends MessageName ? Messages[Name] : never;
  };
}[SplitNames<Expected>];
