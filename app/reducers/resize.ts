/*
 * Turns window dimensions into a named layout size and stores both. Each update rebuilds the whole
 * slice from the action.
 */
import type { LayoutSize, ResizeState } from '../state/OrvelState.ts';
import { SCREEN_WIDTHS } from '../tables/SCREEN_WIDTHS.ts';
import { createReducer } from './createReducer.ts';

/** The greatest width of each size. */
const SIZES: [width: number, size: LayoutSize][] = [
  [SCREEN_WIDTHS.UNAVAILABLE - 1, 'UNAVAILABLE'],
  [SCREEN_WIDTHS.SM, 'TINY'],
  [SCREEN_WIDTHS.MD, 'SMALL'],
  [SCREEN_WIDTHS.LG, 'NORMAL'],
  [SCREEN_WIDTHS.XL, 'LARGE'],
];

/**
 * The first bound that is not exceeded wins, so SIZES must stay in ascending order. A width of
 * exactly SCREEN_WIDTHS.SM is still TINY, and one pixel more is SMALL. Widths beyond the last
 * bound are XLARGE; null and 0 count as unknown and give NORMAL.
 */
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
