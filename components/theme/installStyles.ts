import { animations } from './animations.ts';
import { reduceLightness } from './reduceLightness.ts';
import { reduceOpacity } from './reduceOpacity.ts';
import { THEME, type ThemePalette } from './THEME.ts';
import { variables } from './variables.ts';

const { FONT_SIZE, NEUE_FONT_SIZE, FONT_WEIGHT, Z_INDEX, LAYOUT_SIZE } = variables;

const declare = (values: object, prefix = '') =>
  Object.entries(values)
    .map(([key, value]) => `--${prefix}${key}:${value};`)
    .join('');

/** Shades that follow from a palette's own values. */
const getShades = (palette: ThemePalette) => ({
  BG_GREY_ALT_HOVER: reduceLightness(palette.HOVER_DARKEN_FILTER, palette.BG_GREY_ALT),
  STROKE_GREY_HOVER: reduceLightness(palette.HOVER_DARKEN_FILTER, palette.STROKE_GREY),
  HOVER_OVERLAY: reduceOpacity(palette.HOVER_TRANSPARENTIZE_FILTER, palette.HOVER_PRIMER_COLOR),
  TOOLTIP_DASH: reduceOpacity(0.66, palette.TYPE_LIGHT_GREY),
  GUIDE_LINK: reduceOpacity(0.85, palette.TYPE_ORANGE),
});

/** Roles whose key in the light palette can't be made out in the dark ones: those take another. */
const ROLES: Record<string, [light: keyof ThemePalette, dark: keyof ThemePalette]> = {
  TEXT_GREEN: ['TYPE_GREEN', 'GRADIENT_GREEN_END'],
  SECONDARY_TEXT: ['TYPE_SECONDARY_TEXT', 'TYPE_DARK_GREY'],
  SECONDARY_HOVER: ['BG_SECONDARY_HOVER', 'BG_WHITE_ALT_HOVER'],
  CONTROL_EDGE: ['STROKE_GREY', 'TYPE_LIGHT_GREY'],
  MENU_EDGE: ['BG_WHITE', 'BG_WHITE_ALT_HOVER'],
};

const getRoles = (palette: ThemePalette) =>
  Object.fromEntries(
    Object.entries(ROLES).map(([role, [light, dark]]) => [
      role,
      palette[palette.THEME === 'light' ? light : dark],
    ]),
  );

/** A palette's values by the names of their custom properties, and what follows from them. */
export const getPaletteValues = (palette: ThemePalette): Record<string, string | number> => ({
  ...palette,
  ...getShades(palette),
  ...getRoles(palette),
});

/** What one palette lacks is declared as "initial", so that it doesn't shine through from another. */
const everyKey = Object.fromEntries(
  Object.values(THEME).flatMap((palette) => Object.keys(palette).map((key) => [key, 'initial'])),
);

const getPaletteRule = (selector: string, palette: ThemePalette) =>
  `${selector}{color-scheme:${palette.THEME === 'light' ? 'light' : 'dark'};${declare({
    ...everyKey,
    ...getPaletteValues(palette),
  })}}`;

/**
 * Every value of the palettes and of `variables` as a custom property under its own name. The attribute
 * `data-theme` picks the palette; without it the light one holds.
 */
export const getStyles = (): string =>
  [
    `:root{${[
      declare(FONT_SIZE, 'FONT_SIZE_'),
      declare(NEUE_FONT_SIZE, 'NEUE_FONT_SIZE_'),
      declare(FONT_WEIGHT, 'FONT_WEIGHT_'),
      declare(Z_INDEX, 'Z_INDEX_'),
      declare(LAYOUT_SIZE),
      // Style modules rename the animations that they name outright.
      declare(animations),
    ].join('')}}`,
    getPaletteRule(':root,[data-theme=light]', THEME.light),
    getPaletteRule('[data-theme=dark]', THEME.dark),
    getPaletteRule('[data-theme=black]', THEME.black),
  ].join('\n');

if (typeof document !== 'undefined') {
  // A constructed sheet, as the content policy refuses style elements made by scripts.
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(getStyles());
  document.adoptedStyleSheets.push(sheet);
}
