/*
 * Pairs each English text with its id, once at load, for lookup by id.
 */
import { english, type MessageId } from './english.ts';

export interface MessageDescriptor {
  id: MessageId;
  defaultMessage: string;
}

export const messageDescriptors = Object.fromEntries(
  Object.entries(english).map(([id, defaultMessage]) => [id, { id, defaultMessage }]),
) as Readonly<Record<MessageId, MessageDescriptor>>;
