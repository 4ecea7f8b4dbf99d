/*
 * Nests the contexts in the order they depend on each other. The store comes first, because theme
 * and language are read from inside it; the translations come before `KitNames`, which translates
 * the kit's own labels and hands them down through `NamesContext`.
 */
import { type Names, NamesContext, ThemeProvider } from '@orvel/components';
import { IntlProvider, type MessageId, useTranslation } from '@orvel/content';
import { type ReactNode, useMemo } from 'react';
import { Provider } from 'react-redux';
import type { Store } from 'redux';
import type { AppStore } from '../../actions/Thunk.ts';
import { useAppTheme } from '../../hooks/useAppTheme.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import './layout.css';

/**
 * The `Record` type makes the compiler ask for a message for every name the kit declares.
 */
const KIT_NAMES: Record<keyof Names, MessageId> = {
  close: 'TR_CLOSE',
  cancel: 'TR_CANCEL',
  clear: 'TR_CLEAR',
  more: 'TR_MORE_OPTIONS',
  expand: 'TR_SHOW_MORE',
  collapse: 'TR_SHOW_LESS',
  startDate: 'TR_CALENDAR_START_DATE',
  endDate: 'TR_CALENDAR_END_DATE',
  previousMonth: 'TR_CALENDAR_PREVIOUS_MONTH',
  nextMonth: 'TR_CALENDAR_NEXT_MONTH',
  month: 'TR_CALENDAR_MONTH',
  year: 'TR_CALENDAR_YEAR',
};

const KitNames = ({ children }: { children: ReactNode }) => {
  const { translationString } = useTranslation();
  // The same object is kept until `translationString` changes; a new one on each render would make
  // every reader of the context render again.
  const names = useMemo(
    () => Object.fromEntries(Object.entries(KIT_NAMES).map(([name, id]) => [name, translationString(id)])),
    [translationString],
  );
  return <NamesContext value={names}>{children}</NamesContext>;
};

/**
 * A component of its own because its hooks need the store, which `Providers` supplies only to what
 * is below it.
 */
const LookAndLanguage = ({ children }: { children: ReactNode }) => {
  const { language, messages } = useSelector(({ orvel }) => ({
    language: orvel.settings.language,
    messages: orvel.messages,
  }));
  return (
    <ThemeProvider theme={useAppTheme()}>
      <IntlProvider language={language} messages={messages}>
        <KitNames>{children}</KitNames>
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
