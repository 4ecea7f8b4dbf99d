import type { ThemePalette } from './THEME.ts';

/** How a field or a box stands: colours its border and texts. */
export type InputState = 'success' | 'warning' | 'error';

const STATE_KEYS = { success: 'BG_GREEN', warning: 'TYPE_ORANGE', error: 'TYPE_RED' } as const;

export const getStateColor = (state: InputState | undefined | null, palette: ThemePalette): string =>
  palette[(state && STATE_KEYS[state]) || 'TYPE_DARK_GREY'];

/** For a field's style sheet. On dark ground the colours of the states are too dim for text. */
export const getStateStyle = (state: InputState | undefined | null, palette: ThemePalette) => {
  const color = getStateColor(state, palette);
  const onDark = state === 'error' ? palette.GRADIENT_RED_END : palette.TYPE_DARK_GREY;
  return { '--STATE_COLOR': color, '--STATE_TEXT': palette.THEME === 'light' ? color : onDark };
};
