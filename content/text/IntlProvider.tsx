import type { ReactNode } from 'react';
import { IntlProvider as MessageFormatProvider } from 'react-intl';
import { DEFAULT_LOCALE, type Locale } from '../languages/LANGUAGE_TABLE.ts';
import type { MessageCatalogue } from '../messages/english.ts';

interface IntlProviderProps {
  language?: Locale;
  messages?: MessageCatalogue;
  children: ReactNode;
}

/** A missing translation is no error: the English text shows. */
const ignoreError = () => undefined;

/** Gives every text, number and date inside it the language and its catalogue. */
export const IntlProvider = ({ language = DEFAULT_LOCALE, messages, children }: IntlProviderProps) => (
  <MessageFormatProvider
    locale={language}
    defaultLocale={DEFAULT_LOCALE}
    messages={messages}
    onError={ignoreError}
  >
    {children}
  </MessageFormatProvider>
);
