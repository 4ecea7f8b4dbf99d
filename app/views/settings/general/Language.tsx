/*
 * Renders the language select, whose first entry follows the system and whose others fix a locale.
 * The choice is kept in two settings, the autodetect flag and the language itself, and the shown
 * value is derived from both.
 */
import {
  isCompleteLocale,
  isTranslationMode,
  LANGUAGE_TABLE,
  type Locale,
  Translation,
  useTranslation,
} from '@orvel/content';
import { fetchLocale } from '../../../actions/orvel/fetchLocale.ts';
import { setAutodetect } from '../../../actions/orvel/orvelActions.ts';
import { ActionSelect, SectionItem } from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useAnalytics } from '../../../hooks/useAnalytics.ts';
import { useSelector } from '../../../hooks/useSelector.ts';

const toOption = (locale: Locale): { value: string; label: string } => ({
  value: locale,
  label: LANGUAGE_TABLE[locale].name,
});
/**
 * Just the complete locales are offered, but the current language is looked up in the full table,
 * so it has a label even if it is not among them.
 */
const LANGUAGES = Object.keys(LANGUAGE_TABLE).filter(isCompleteLocale).map(toOption);

export const Language = () => {
  const { translationString } = useTranslation();
  const { language, autodetect } = useSelector(({ orvel }) => orvel.settings);
  const actions = useActions({ setAutodetect, fetchLocale });
  const { report } = useAnalytics();
  const system = { value: 'system', label: translationString('TR_SETTINGS_SAME_AS_SYSTEM') };

  const choose = (value: string) => {
    // Every choice sets the flag: "system" turns it on and stops there. Picking "cs" turns it off,
    // then fetches and reports "cs".
    actions.setAutodetect({ language: value === 'system' });
    if (value === 'system') return;
    void actions.fetchLocale(value);
    report({ type: 'settings/general/change-language', payload: { language: value } });
  };

  return (
    <SectionItem title={<Translation id="TR_LANGUAGE" />}>
      {(name) => (
        <ActionSelect
          {...name}
          data-test="@settings/language-select"
          isDisabled={isTranslationMode()}
          options={[{ options: [system] }, { options: LANGUAGES }]}
          value={autodetect.language && !isTranslationMode() ? system : toOption(language)}
          onChange={(option) => option && choose(option.value)}
        />
      )}
    </SectionItem>
  );
};
