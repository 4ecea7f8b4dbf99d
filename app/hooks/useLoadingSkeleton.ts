import { useSelector } from './useSelector.ts';

/** Placeholders shimmer only while something can load: not while the user is asked, nor without a wallet. */
export const useLoadingSkeleton = () =>
  useSelector(({ modal, orvel }) => ({
    shouldAnimate: modal.context === '@modal/context-none' && !!orvel.device?.state,
  }));
