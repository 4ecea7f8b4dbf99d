import { Fragment, type ReactNode } from 'react';
import { FormattedMessage } from 'react-intl';
import type { MessageId } from '../messages/english.ts';
import { type MessageDescriptor, messageDescriptors } from '../messages/messageDescriptors.ts';

/** A message with its values, to be shown inside another one. */
export interface NestedMessage {
  id: MessageId;
  values?: TranslationValues;
  defaultMessage?: string;
}

/** A function renders what stands inside the tag of its name. */
export type TranslationValues = Record<
  string,
  ReactNode | NestedMessage | ((content: ReactNode[]) => ReactNode)
>;

export interface TranslationProps extends NestedMessage {
  /** Flows into the text around it, without an element of its own. */
  isNested?: boolean;
}

const isNestedMessage = (value: unknown): value is NestedMessage =>
  typeof value === 'object' && value !== null && 'id' in value && value.id !== undefined;

const renderNested = (values: TranslationValues) =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      isNestedMessage(value) ? <Translation key={name} {...value} isNested /> : value,
    ]),
  );

export const Translation = ({ id, values, defaultMessage, isNested }: TranslationProps) => {
  // A key that is put together at run time may be missing from the table.
  const descriptor: MessageDescriptor | undefined = messageDescriptors[id];
  const english = defaultMessage ?? descriptor?.defaultMessage;
  if (english === undefined) return `Unknown translation id: ${id}`;
  return (
    <FormattedMessage
      id={id}
      defaultMessage={english}
      values={values && renderNested(values)}
      tagName={isNested ? Fragment : 'span'}
    />
  );
};
