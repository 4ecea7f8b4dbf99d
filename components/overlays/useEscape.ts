import { useEffect, useEffectEvent } from 'react';

/**
 * Escape closes what is open, and nothing around it. On the document it comes after the widgets inside, which
 * may keep the key, and before the dialogs, which listen on the window.
 */
export const useEscape = (isOpen: boolean, close: () => void): void => {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    close();
  });
  useEffect(() => {
    if (!isOpen) return;
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, [isOpen]);
};
