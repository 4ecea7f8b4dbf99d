import { ThemeProvider } from '@orvel/components';
import { IntlProvider } from '@orvel/content';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import type { AppStore } from '../../actions/Thunk.ts';
import { useAppTheme } from '../../hooks/useAppTheme.ts';
import { useSelector } from '../../hooks/useSelector.ts';

const LookAndLanguage = ({ children }: { children: ReactNode }) => {
  const { language, messages } = useSelector(({ orvel }) => ({
    language: orvel.settings.language,
    messages: orvel.messages,
  }));
  return (
    <ThemeProvider theme={useAppTheme()}>
      <IntlProvider language={language} messages={messages}>
        {children}
      </IntlProvider>
    </ThemeProvider>
  );
};

/** What every screen needs around it: the store, the palette and the language. */
export const Providers = ({ store, children }: { store: AppStore; children: ReactNode }) => (
  <Provider store={store as unknown as Store}>
    <LookAndLanguage>{children}</LookAndLanguage>
  </Provider>
);
