import './animations.css';

/** Names of the keyframes that the kit defines for the whole page. */
export const animations = {
  SPIN: 'SPIN',
  DASH: 'DASH',
  SLIDE_UP: 'SLIDE_UP',
  SLIDE_DOWN: 'SLIDE_DOWN',
  FADE_IN: 'FADE_IN',
} as const;
