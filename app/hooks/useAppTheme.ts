import { THEME, type ThemePalette } from '@orvel/components';
import { useSelector } from './useSelector.ts';

/** The palette that the settings name. A custom theme names the one that it starts from. */
export const useAppTheme = (): ThemePalette => {
  const { variant, colors } = useSelector(({ orvel }) => orvel.settings.theme);
  const name = variant === 'custom' ? colors?.THEME : variant;
  return Object.values(THEME).find((palette) => palette.THEME === name) ?? THEME.light;
};
