import type { ThemePalette } from './THEME.ts';

/** How a field or a box stands: colours its border and texts. */
export type InputState = 'success' | 'warning' | 'error';

const STATE_KEYS = { success: 'BG_GREEN', warning: 'TYPE_ORANGE', error: 'TYPE_RED' } as const;

export const getStateColor = (state: InputState | undefined | null, palette: ThemePalette): string =>
  palette[(state && STATE_KEYS[state]) || 'TYPE_DARK_GREY'];
