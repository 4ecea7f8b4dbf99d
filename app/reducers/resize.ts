import { variables } from '@orvel/components';
import { createReducer } from './createReducer.ts';

export type LayoutSize = 'UNAVAILABLE' | 'TINY' | 'SMALL' | 'NORMAL' | 'LARGE' | 'XLARGE';

export interface ResizeState {
  size: LayoutSize;
  screenWidth: number | null;
  screenHeight: number | null;
}

const { UNAVAILABLE, SM, MD, LG, XL } = variables.SCREEN_SIZE;
/** Of the widest small window, in pixels. */
export const SMALL_WIDTH = Number.parseInt(SM, 10);

/** The greatest width of each size. */
const SIZES: [width: number, size: LayoutSize][] = [
  [Number.parseInt(UNAVAILABLE, 10) - 1, 'UNAVAILABLE'],
  [SMALL_WIDTH, 'TINY'],
  [Number.parseInt(MD, 10), 'SMALL'],
  [Number.parseInt(LG, 10), 'NORMAL'],
  [Number.parseInt(XL, 10), 'LARGE'],
];

const getSize = (width: number | null): LayoutSize =>
  width ? (SIZES.find(([greatest]) => width <= greatest)?.[1] ?? 'XLARGE') : 'NORMAL';

const initialState: ResizeState = { size: 'NORMAL', screenWidth: null, screenHeight: null };

export const resize = createReducer<ResizeState>(initialState, {
  '@resize/update-window-size': (_, { screenWidth, screenHeight }) => ({
    size: getSize(screenWidth),
    screenWidth,
    screenHeight,
  }),
});
