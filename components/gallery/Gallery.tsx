/*
 * Builds the whole gallery page: a header with one button per palette, then the sections in a
 * fixed order. The chosen palette is the only state; it goes to ThemeProvider, and the fixed
 * English names go through NamesContext, so the components below read both from context.
 */
import { useState } from 'react';
import { BrenikLogo, Button, H1, type Names, NamesContext, THEME, ThemeProvider } from '../index.ts';
import { Buttons } from './Buttons.tsx';
import { Fields } from './Fields.tsx';
import styles from './Gallery.module.css';
import { Overlays } from './Overlays.tsx';
import { Palette } from './Palette.tsx';
import { Pictures } from './Pictures.tsx';
import { Texts } from './Texts.tsx';

type ThemeName = keyof typeof THEME;

/**
 * ConfirmOnDevice takes the label of its cancel button from here, and the gallery test finds a
 * button by the name More, so a changed text can break that lookup.
 */
const names: Names = {
  close: 'Close',
  cancel: 'Cancel',
  clear: 'Clear',
  more: 'More',
  expand: 'Show all',
  collapse: 'Show less',
  startDate: 'From',
  endDate: 'To',
  previousMonth: 'Previous month',
  nextMonth: 'Next month',
  month: 'Month',
  year: 'Year',
};

/**
 * Page order. The function names serve as React keys, so they must differ.
 */
const sections = [Texts, Buttons, Fields, Overlays, Pictures, Palette];

/** `#dark` and `#black` open the page in those palettes. */
export const Gallery = () => {
  // The initializer runs once, on mount: a later change of the hash does not switch the palette,
  // and the buttons do not change the hash.
  const [theme, setTheme] = useState<ThemeName>(() => {
    const name = location.hash.slice(1);
    // The lookup justifies the cast. A section's anchor such as '#choices' is no palette name and
    // gives 'light'.
    return name in THEME ? (name as ThemeName) : 'light';
  });
  return (
    <ThemeProvider theme={THEME[theme]}>
      <NamesContext value={names}>
        <div className={styles.page}>
          <header className={styles.header}>
            <BrenikLogo type="orvel" height={32} />
            <H1 noMargin>Components</H1>
            <div className={styles.themes}>
              {(Object.keys(THEME) as ThemeName[]).map((name) => (
                <Button
                  key={name}
                  variant="tertiary"
                  aria-pressed={name === theme}
                  icon={name === theme ? 'CHECK' : undefined}
                  onClick={() => setTheme(name)}
                >
                  {name}
                </Button>
              ))}
            </div>
          </header>
          <main className={styles.main}>
            {sections.map((Part) => (
              <Part key={Part.name} />
            ))}
          </main>
        </div>
      </NamesContext>
    </ThemeProvider>
  );
};
