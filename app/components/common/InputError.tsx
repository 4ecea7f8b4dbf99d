import { type MessageId, type NestedMessage, Translation, type TranslationValues } from '@orvel/content';
import { isValidElement } from 'react';

interface Props {
  /** Of a form's field. Its message is a message id, an element, or an id with values. */
  error?: { type?: unknown; message?: unknown };
  /** For a message that is an id: a form's rules can answer with nothing but text. */
  values?: TranslationValues;
}

export const InputError = ({ error, values }: Props) => {
  if (!error) return null;
  const { type, message } = error;
  if (typeof message === 'string') return <Translation id={message as MessageId} values={values} />;
  if (isValidElement(message)) return message;
  if (message && typeof message === 'object' && 'id' in message)
    return <Translation {...(message as NestedMessage)} />;
  return `Unknown InputError: ${type}`;
};
