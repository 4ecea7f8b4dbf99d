import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';
import { getPaletteValues } from './installStyles.ts';
import { THEME, type ThemePalette } from './THEME.ts';

export const ThemeContext = createContext<ThemePalette>(THEME.light);

/** The palette in use. */
export const useTheme = (): ThemePalette => useContext(ThemeContext);

/** Stands once, at the root of the page: hands the palette to the widgets and to the style sheets. */
export const ThemeProvider = ({ theme, children }: { theme: ThemePalette; children?: ReactNode }) => {
  useLayoutEffect(() => {
    const { dataset, style } = document.documentElement;
    dataset.theme = theme.THEME;
    // The style sheets know the named palettes; what a custom one changes is laid over them.
    const palette = Object.values(THEME).find(({ THEME }) => THEME === theme.THEME) ?? THEME.light;
    const named = getPaletteValues(palette);
    const changed = Object.entries(getPaletteValues(theme)).filter(
      ([key, value]) => `${value}` !== `${named[key]}`,
    );
    for (const [key, value] of changed) style.setProperty(`--${key}`, `${value}`);
    return () => {
      delete dataset.theme;
      for (const [key] of changed) style.removeProperty(`--${key}`);
    };
  }, [theme]);
  return children ? <ThemeContext value={theme}>{children}</ThemeContext> : null;
};
