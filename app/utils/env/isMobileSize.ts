/*
 * Treats a size other than XLARGE, LARGE or NORMAL as mobile.
 */
import type { AppState } from '../../state/AppState.ts';

export const isMobileSize = (size: AppState['resize']['size']): boolean =>
  !['XLARGE', 'LARGE', 'NORMAL'].includes(size);
