import type { AppState } from '../../state/AppState.ts';
import { isMobileSize } from '../env/isMobileSize.ts';

/** An open guide has no place in a narrow window, nor beside an application that fills the window. */
export const selectIsGuideShown = ({ guide, resize, router }: AppState): boolean =>
  guide.open && !isMobileSize(resize.size) && !router.route?.isFullscreenApp;
