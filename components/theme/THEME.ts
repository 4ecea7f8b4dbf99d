/** One palette: colours by role, and how hovered things change. Dark palettes lack what they don't need. */
export interface ThemePalette {
  /**
   * Written to data-theme and used by ThemeProvider to find the named palette that a custom one is
   * compared with. Anything but "light" takes the dark key of each role, so a custom palette must
   * carry the name of the one it builds on.
   */
  THEME: 'light' | 'dark' | 'black';
  /**
   * A blue in all three palettes, and the colour of the "success" state.
   */
  BG_GREEN: string;
  BG_LIGHT_GREEN: string;
  BG_SECONDARY: string;
  /**
   * Reaches the SECONDARY_HOVER role in the light palette only; the others use BG_WHITE_ALT_HOVER
   * there.
   */
  BG_SECONDARY_HOVER: string;
  BG_GREEN_HOVER: string;
  BG_LIGHT_GREEN_HOVER: string;
  BG_GREY: string;
  BG_GREY_OPEN: string;
  /**
   * BG_GREY_ALT_HOVER is computed from it, so it must be hex or rgba: readColor throws on a colour
   * name.
   */
  BG_GREY_ALT: string;
  BG_LIGHT_GREY: string;
  /**
   * The ground of boxes rather than white as such: nearly black in the dark palettes.
   */
  BG_WHITE: string;
  BG_WHITE_ALT: string;
  BG_WHITE_ALT_HOVER: string;
  BG_RED: string;
  BG_LIGHT_RED: string;
  BG_TOOLTIP: string;
  BG_TOOLTIP_BORDER?: string;
  /**
   * May be a keyword such as "transparent", since no shade is computed from it.
   */
  BG_ICON: string;
  TYPE_GREEN: string;
  /**
   * Colour of the "warning" state and the base of GUIDE_LINK, so it must be readable as hex or
   * rgba.
   */
  TYPE_ORANGE: string;
  TYPE_BLUE: string;
  /**
   * Colour of the "error" state; outside the light palette the state's text takes GRADIENT_RED_END
   * instead.
   */
  TYPE_RED: string;
  /**
   * What getStateColor falls back to when there is no state. It is nearly white in the dark
   * palettes.
   */
  TYPE_DARK_GREY: string;
  /**
   * Base of TOOLTIP_DASH, and outside the light palette also the CONTROL_EDGE role.
   */
  TYPE_LIGHT_GREY: string;
  TYPE_LIGHTER_GREY: string;
  TYPE_WHITE: string;
  /**
   * Read for the SECONDARY_TEXT role in the light palette only; elsewhere TYPE_DARK_GREY fills
   * that role, so a dark palette can do without it.
   */
  TYPE_SECONDARY_TEXT?: string;
  /**
   * STROKE_GREY_HOVER is computed from it, and in the light palette it is the CONTROL_EDGE role as
   * well.
   */
  STROKE_GREY: string;
  STROKE_GREY_ALT: string;
  STROKE_LIGHT_GREY: string;
  BUTTON_RED: string;
  BUTTON_RED_HOVER: string;
  GRADIENT_SKELETON_START: string;
  GRADIENT_GREEN_START: string;
  /**
   * Doubles as the TEXT_GREEN role outside the light palette.
   */
  GRADIENT_GREEN_END: string;
  GRADIENT_RED_START: string;
  GRADIENT_RED_END: string;
  BOX_SHADOW_BLACK_5: string;
  BOX_SHADOW_BLACK_15: string;
  BOX_SHADOW_BLACK_20: string;
  BOX_SHADOW_MODAL: string;
  BOX_SHADOW_OPTION_CARD: string;
  HOVER_PRIMER_COLOR: string;
  /**
   * Taken off the alpha of HOVER_PRIMER_COLOR, so a higher number gives a fainter overlay: 1 -
   * 0.96 leaves 0.04.
   */
  HOVER_TRANSPARENTIZE_FILTER: number;
  /**
   * HSL lightness to take off on hover; below zero it lightens. 0.04 turns #f4f4f4 into #eaeaea,
   * and -0.04 turns #3a3b3c into #444546.
   */
  HOVER_DARKEN_FILTER: number;
  HOVER_TRANSITION_TIME: string;
  HOVER_TRANSITION_EFFECT: string;
  IMAGE_FILTER?: string;
}

/**
 * "satisfies" checks the palette but keeps its own type, so the optional keys present here are
 * known to be strings in `colors` too.
 */
const light = {
  THEME: 'light',
  BG_GREEN: '#2761E7',
  BG_LIGHT_GREEN: '#effaec',
  BG_SECONDARY: '#effaec',
  BG_SECONDARY_HOVER: '#e3ede0',
  BG_GREEN_HOVER: '#1751d7',
  BG_LIGHT_GREEN_HOVER: '#e3ede0',
  BG_GREY: '#f4f4f4',
  BG_GREY_OPEN: '#f4f4f4',
  BG_GREY_ALT: '#f4f4f4',
  BG_LIGHT_GREY: '#fcfcfc',
  BG_WHITE: '#ffffff',
  BG_WHITE_ALT: '#ffffff',
  BG_WHITE_ALT_HOVER: '#f4f4f4',
  BG_RED: '#d04949',
  BG_LIGHT_RED: '#FEF3F3',
  BG_TOOLTIP: '#212223',
  BG_TOOLTIP_BORDER: '#3a3b3c',
  BG_ICON: 'transparent',
  TYPE_GREEN: '#00854D',
  TYPE_ORANGE: '#c19009',
  TYPE_BLUE: '#2761E7',
  TYPE_RED: '#cd4949',
  TYPE_DARK_GREY: '#1F1F1F',
  TYPE_LIGHT_GREY: '#808080',
  TYPE_LIGHTER_GREY: '#bdbdbd',
  TYPE_WHITE: '#ffffff',
  TYPE_SECONDARY_TEXT: '#00854D',
  STROKE_GREY: '#e8e8e8',
  STROKE_GREY_ALT: '#e8e8e8',
  STROKE_LIGHT_GREY: '#f4f4f4',
  BUTTON_RED: '#cd4949',
  BUTTON_RED_HOVER: '#b93c3c',
  GRADIENT_SKELETON_START: '#eaeaea',
  GRADIENT_GREEN_START: '#00854D',
  GRADIENT_GREEN_END: '#4cbc26',
  GRADIENT_RED_START: '#d15b5b',
  GRADIENT_RED_END: '#e75f5f',
  BOX_SHADOW_BLACK_5: 'rgba(0, 0, 0, 0.05)',
  BOX_SHADOW_BLACK_15: 'rgba(0, 0, 0, 0.15)',
  BOX_SHADOW_BLACK_20: 'rgba(0, 0, 0, 0.2)',
  BOX_SHADOW_MODAL: 'rgba(77, 77, 77, 0.2)',
  BOX_SHADOW_OPTION_CARD: 'rgba(77, 77, 77, 0.12)',
  HOVER_PRIMER_COLOR: '#000',
  HOVER_TRANSPARENTIZE_FILTER: 0.96,
  HOVER_DARKEN_FILTER: 0.04,
  HOVER_TRANSITION_TIME: '150ms',
  HOVER_TRANSITION_EFFECT: 'ease-out',
} satisfies ThemePalette;

const dark = {
  THEME: 'dark',
  BG_GREEN: '#2761E7',
  BG_LIGHT_GREEN: '#1a2516',
  BG_SECONDARY: '#3A3B3C',
  BG_SECONDARY_HOVER: '#e3ede0',
  BG_GREEN_HOVER: '#1751d7',
  BG_LIGHT_GREEN_HOVER: '#131d10',
  BG_GREY: '#18191a',
  BG_GREY_OPEN: '#141414',
  BG_GREY_ALT: '#3a3b3c',
  BG_LIGHT_GREY: '#212223',
  BG_WHITE: '#242526',
  BG_WHITE_ALT: '#3a3b3c',
  BG_WHITE_ALT_HOVER: '#444546',
  BG_RED: '#ab2626',
  BG_LIGHT_RED: '#312828',
  BG_TOOLTIP: '#3a3b3c',
  BG_ICON: '#ffffff',
  TYPE_GREEN: '#00854D',
  TYPE_ORANGE: '#9b813b',
  TYPE_BLUE: '#2761E7',
  TYPE_RED: '#c65353',
  TYPE_DARK_GREY: '#eaebed',
  TYPE_LIGHT_GREY: '#959596',
  TYPE_LIGHTER_GREY: '#bdbdbd',
  TYPE_WHITE: '#fafafa',
  TYPE_SECONDARY_TEXT: '#00854D',
  STROKE_GREY: '#3a3b3c',
  STROKE_GREY_ALT: '#5c5d5e',
  STROKE_LIGHT_GREY: '#3a3b3c',
  BUTTON_RED: '#cd4949',
  BUTTON_RED_HOVER: '#b93c3c',
  GRADIENT_SKELETON_START: '#272729',
  GRADIENT_GREEN_START: '#00854D',
  GRADIENT_GREEN_END: '#5fa548',
  GRADIENT_RED_START: '#d15b5b',
  GRADIENT_RED_END: '#e75f5f',
  BOX_SHADOW_BLACK_5: 'rgba(255, 255, 255, 0.05)',
  BOX_SHADOW_BLACK_15: 'rgba(0, 0, 0, 0.2)',
  BOX_SHADOW_BLACK_20: 'rgba(0, 0, 0, 0.2)',
  BOX_SHADOW_MODAL: 'rgba(0, 0, 0, 0.5)',
  BOX_SHADOW_OPTION_CARD: 'rgba(0, 0, 0, 0.2)',
  HOVER_PRIMER_COLOR: '#fff',
  HOVER_TRANSPARENTIZE_FILTER: 0.96,
  HOVER_DARKEN_FILTER: -0.04,
  HOVER_TRANSITION_TIME: '150ms',
  HOVER_TRANSITION_EFFECT: 'ease-out',
  IMAGE_FILTER: 'brightness(0.8) contrast(1.2) saturate(1.2)',
} satisfies ThemePalette;

/**
 * Lacks BG_TOOLTIP_BORDER, as the dark one does, and TYPE_SECONDARY_TEXT besides; the style sheet
 * declares both as "initial" here.
 */
const black = {
  THEME: 'black',
  BG_GREEN: '#2761E7',
  BG_LIGHT_GREEN: '#1a2516',
  BG_SECONDARY: '#3A3B3C',
  BG_SECONDARY_HOVER: '#e3ede0',
  BG_GREEN_HOVER: '#1751d7',
  BG_LIGHT_GREEN_HOVER: '#131d10',
  BG_GREY: '#000000',
  BG_GREY_OPEN: '#141414',
  BG_GREY_ALT: '#262626',
  BG_LIGHT_GREY: '#0c0c0c',
  BG_WHITE: '#101010',
  BG_WHITE_ALT: '#3a3b3c',
  BG_WHITE_ALT_HOVER: '#444546',
  BG_RED: '#ab2626',
  BG_LIGHT_RED: '#312828',
  BG_TOOLTIP: '#151524',
  BG_ICON: '#ffffff',
  TYPE_GREEN: '#6fa95c',
  TYPE_ORANGE: '#9b813b',
  TYPE_BLUE: '#2761E7',
  TYPE_RED: '#c65353',
  TYPE_DARK_GREY: '#fafafa',
  TYPE_LIGHT_GREY: '#8e8e8e',
  TYPE_LIGHTER_GREY: '#bdbdbd',
  TYPE_WHITE: '#fafafa',
  STROKE_GREY: '#262626',
  STROKE_GREY_ALT: '#262626',
  STROKE_LIGHT_GREY: '#1a1a1a',
  BUTTON_RED: '#cd4949',
  BUTTON_RED_HOVER: '#b93c3c',
  GRADIENT_SKELETON_START: '#272729',
  GRADIENT_GREEN_START: '#00854D',
  GRADIENT_GREEN_END: '#5fa548',
  GRADIENT_RED_START: '#d15b5b',
  GRADIENT_RED_END: '#e75f5f',
  BOX_SHADOW_BLACK_5: 'rgba(255, 255, 255, 0.05)',
  BOX_SHADOW_BLACK_15: 'rgba(0, 0, 0, 0.2)',
  BOX_SHADOW_BLACK_20: 'rgba(255, 255, 255, 0.1)',
  BOX_SHADOW_MODAL: 'rgba(0, 0, 0, 0.5)',
  BOX_SHADOW_OPTION_CARD: 'rgba(0, 0, 0, 0.2)',
  HOVER_PRIMER_COLOR: '#fff',
  HOVER_TRANSPARENTIZE_FILTER: 0.96,
  HOVER_DARKEN_FILTER: -0.04,
  HOVER_TRANSITION_TIME: '150ms',
  HOVER_TRANSITION_EFFECT: 'ease-out',
  IMAGE_FILTER: 'brightness(0.8) contrast(1.2) saturate(1.2)',
} satisfies ThemePalette;

/**
 * Each key must equal the THEME value inside its palette. The type doesn't check this, yet
 * ThemeProvider searches by the value while others look up by the key.
 */
export const THEME: Record<ThemePalette['THEME'], ThemePalette> = { light, dark, black };

/** Colours for those who don't follow the palette in use. */
export const colors = { GREEN: '#30C101', YELLOW: '#fdcb33', RED: '#cd4949', ...light };
