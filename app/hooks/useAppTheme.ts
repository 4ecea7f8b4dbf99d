import { THEME, type ThemePalette } from '@orvel/components';
import { useMemo } from 'react';
import { useSelector } from './useSelector.ts';

/** The palette that the settings name. A custom theme names the one that it starts from. */
export const useAppTheme = (): ThemePalette => {
  const { variant, colors } = useSelector(({ orvel }) => orvel.settings.theme);
  return useMemo(() => {
    const name = variant === 'custom' ? colors?.THEME : variant;
    const named = Object.values(THEME).find((palette) => palette.THEME === name) ?? THEME.light;
    return variant === 'custom' ? { ...named, ...colors } : named;
  }, [variant, colors]);
};
