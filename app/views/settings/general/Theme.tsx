/*
 * Renders the color scheme select. The stored settings hold a theme variant and an autodetect
 * flag, which are folded into one of three choices here, while chooseColorScheme takes the choice
 * as it is.
 */
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { type ColorScheme, chooseColorScheme } from '../../../actions/settings/settingsActions.ts';
import { ActionSelect, SectionItem } from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';

/**
 * The Record type makes the compiler demand a text for each scheme, so a new one can't be left
 * without a label.
 */
const NAMES: Record<ColorScheme, MessageId> = {
  system: 'TR_SETTINGS_SAME_AS_SYSTEM',
  light: 'TR_COLOR_SCHEME_LIGHT',
  dark: 'TR_COLOR_SCHEME_DARK',
};

export const Theme = () => {
  const { translationString } = useTranslation();
  const { theme, autodetect } = useSelector(({ orvel }) => orvel.settings);
  const actions = useActions({ chooseColorScheme });
  // Lives inside the component because the labels need the current translation.
  const toOption = (value: ColorScheme) => ({ value, label: translationString(NAMES[value]) });
  // Any variant other than light is shown as dark. Autodetect takes precedence over this value
  // below.
  const chosen = theme.variant === 'light' ? 'light' : 'dark';

  return (
    <SectionItem
      title={<Translation id="TR_COLOR_SCHEME" />}
      description={<Translation id="TR_COLOR_SCHEME_DESCRIPTION" />}
    >
      {(name) => (
        <ActionSelect
          {...name}
          data-test="@theme/color-scheme-select"
          options={[{ options: [toOption('system')] }, { options: [toOption('light'), toOption('dark')] }]}
          value={toOption(autodetect.theme ? 'system' : chosen)}
          onChange={(option) => option && actions.chooseColorScheme(option.value)}
        />
      )}
    </SectionItem>
  );
};
