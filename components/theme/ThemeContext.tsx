import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';
import { THEME, type ThemePalette } from './THEME.ts';

export const ThemeContext = createContext<ThemePalette>(THEME.light);

/** The palette in use. */
export const useTheme = (): ThemePalette => useContext(ThemeContext);

/** Stands once, at the root of the page: hands the palette to the widgets and to the style sheets. */
export const ThemeProvider = ({ theme, children }: { theme: ThemePalette; children?: ReactNode }) => {
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme.THEME;
    return () => {
      delete document.documentElement.dataset.theme;
    };
  }, [theme]);
  return children ? <ThemeContext value={theme}>{children}</ThemeContext> : null;
};
