import { useCallback } from 'react';
import { useIntl } from 'react-intl';
import type { MessageId } from '../messages/english.ts';
import { type MessageDescriptor, messageDescriptors } from '../messages/messageDescriptors.ts';

/** For a message that has to be plain text, such as a placeholder. Everything else takes `Translation`. */
export const useTranslation = () => {
  const { formatMessage } = useIntl();

  const translationString = useCallback(
    (id: MessageId | undefined, values?: Record<string, string | number>): string => {
      const descriptor: MessageDescriptor | undefined = id && messageDescriptors[id];
      return descriptor ? formatMessage(descriptor, values) : `Unknown translation id: ${id ?? ''}`;
    },
    [formatMessage],
  );

  return { translationString };
};
