/*
 * Reads the stored layout size and derives from it whether the layout is mobile.
 */
import { isMobileSize } from '../utils/env/isMobileSize.ts';
import { useSelector } from './useSelector.ts';

export const useLayoutSize = () => {
  const layoutSize = useSelector(({ resize }) => resize.size);
  return { layoutSize, isMobileLayout: isMobileSize(layoutSize) };
};
