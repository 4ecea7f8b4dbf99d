import { useSelector } from './useSelector.ts';

export const useLayoutSize = () => {
  const layoutSize = useSelector(({ resize }) => resize.size);
  return { layoutSize, isMobileLayout: !['XLARGE', 'LARGE', 'NORMAL'].includes(layoutSize) };
};
