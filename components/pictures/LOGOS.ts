/** The makers' logo in three layouts and the application's own in three. */
export const LOGOS = {
  HORIZONTAL: new URL('./assets/logo-horizontal.svg', import.meta.url).href,
  VERTICAL: new URL('./assets/logo-vertical.svg', import.meta.url).href,
  SYMBOL: new URL('./assets/logo-symbol.svg', import.meta.url).href,
  ORVEL: new URL('./assets/logo-orvel.svg', import.meta.url).href,
  ORVEL_SQUARE: new URL('./assets/logo-orvel-square.svg', import.meta.url).href,
  ORVEL_COMPACT: new URL('./assets/logo-orvel-compact.svg', import.meta.url).href,
} as const;

export type LogoName = keyof typeof LOGOS;
