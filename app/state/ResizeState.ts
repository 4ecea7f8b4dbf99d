/**
 * Pairs a size class with measurements that may be null.
 */
export type LayoutSize = 'UNAVAILABLE' | 'TINY' | 'SMALL' | 'NORMAL' | 'LARGE' | 'XLARGE';

export interface ResizeState {
  size: LayoutSize;
  screenWidth: number | null;
  screenHeight: number | null;
}
