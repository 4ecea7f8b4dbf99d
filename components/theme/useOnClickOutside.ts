import { type RefObject, useEffect } from 'react';

/** Calls the handler for a press outside all of the elements, once each of them is on the page. */
export const useOnClickOutside = (
  refs: RefObject<Element | null>[] | undefined,
  handler: (event: MouseEvent | TouchEvent) => void,
): void => {
  useEffect(() => {
    if (!refs?.length) return;
    const listener = (event: MouseEvent | TouchEvent) => {
      if (refs.every(({ current }) => current && !current.contains(event.target as Node))) handler(event);
    };
    document.addEventListener('mousedown', listener);
    document.addEventListener('touchstart', listener);
    return () => {
      document.removeEventListener('mousedown', listener);
      document.removeEventListener('touchstart', listener);
    };
  }, [refs, handler]);
};
