/*
 * Finds a message's definition by name, along with the type id it travels under, or by type id,
 * along with its name; both throw for a message that the schema lacks.
 */
import type { Root } from './parseConfigure.ts';

const PREFIX = 'MessageType_';

const findMessage = (root: Root, name: string) => {
  const Message = root.messages.get(name);
  if (!Message) throw new Error(`no such message: ${name}`);
  return Message;
};

export const createMessageFromName = (root: Root, name: string) => {
  const Message = findMessage(root, name);
  // The enum goes first, and `??` keeps an id of 0.
  return { Message, messageType: root.messageTypes.numbers.get(PREFIX + name) ?? Message.wireType };
};

export const createMessageFromType = (root: Root, typeId: number) => {
  const messageName = root.messageTypes.names.get(typeId)?.slice(PREFIX.length);
  if (messageName === undefined) throw new Error(`no such message type: ${typeId}`);
  return { Message: findMessage(root, messageName), messageName };
};
