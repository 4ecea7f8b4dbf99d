import { type RefObject, useEffect } from 'react';

const STOPS =
  'a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), [tabindex]:not([tabindex="-1"])';

/** Radio buttons of one name are one stop. */
const isSameGroup = (one: Element, other: Element) =>
  one instanceof HTMLInputElement &&
  other instanceof HTMLInputElement &&
  one.type === 'radio' &&
  one.name !== '' &&
  one.name === other.name;

/** Dialogs that hold the focus, the uppermost last. */
const holders: HTMLElement[] = [];

/**
 * Takes the focus into the element, lets Tab go round in it and gives the focus back in the end. What stands
 * beside the dialog, as the guide does, can still be clicked into, and Tab is free there.
 */
export const useHeldFocus = (box: RefObject<HTMLElement | null>, isHeld: boolean): void => {
  useEffect(() => {
    const element = box.current;
    if (!isHeld || !element) return;

    const before = document.activeElement;
    if (!element.contains(before)) element.focus({ preventScroll: true });
    holders.push(element);

    const keep = (event: KeyboardEvent) => {
      const active = document.activeElement ?? document.body;
      if (event.key !== 'Tab' || holders.at(-1) !== element) return;
      if (!element.contains(active) && active !== document.body) return;
      const stops = [...element.querySelectorAll<HTMLElement>(STOPS)].filter(
        (stop) => stop.tabIndex >= 0 && stop.checkVisibility({ visibilityProperty: true }),
      );
      const side = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
      const hasNext = stops.some(
        (stop) => active.compareDocumentPosition(stop) & side && !isSameGroup(stop, active),
      );
      if (hasNext && active !== document.body) return;
      event.preventDefault();
      (stops.at(event.shiftKey ? -1 : 0) ?? element).focus();
    };
    document.addEventListener('keydown', keep);

    return () => {
      document.removeEventListener('keydown', keep);
      holders.splice(holders.indexOf(element), 1);
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
    };
  }, [box, isHeld]);
};
