import './animations.css';

/** Keyframes for the whole page; a style sheet names them by `var(--FADE_IN)` and the like. */
export const animations = {
  SPIN: 'SPIN',
  DASH: 'DASH',
  SLIDE_UP: 'SLIDE_UP',
  SLIDE_DOWN: 'SLIDE_DOWN',
  FADE_IN: 'FADE_IN',
} as const;
