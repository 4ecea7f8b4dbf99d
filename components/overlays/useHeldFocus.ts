import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

const STOPS =
  'a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), [tabindex]:not([tabindex="-1"])';

/** Radio buttons of one name are one stop. */
const isSameGroup = (one: Element, other: Element) =>
  one instanceof HTMLInputElement &&
  other instanceof HTMLInputElement &&
  one.type === 'radio' &&
  one.name !== '' &&
  one.name === other.name;

interface Holder {
  element: HTMLElement;
  openers: HTMLElement[];
}

/** Dialogs that hold the focus, the uppermost last. */
const holders: Holder[] = [];

/** What has the focus, and what had it before the dialog that this is part of: that one may go first. */
const findOpeners = (): HTMLElement[] => {
  const active = document.activeElement;
  const outer = holders.findLast(({ element }) => element.contains(active));
  return [...(active instanceof HTMLElement ? [active] : []), ...(outer?.openers ?? [])];
};

/**
 * Takes the focus into the box and gives it back in the end. While `isTrapped`, Tab goes round in the box's
 * backdrop, which also holds the pill above it.
 */
export const useHeldFocus = (
  box: RefObject<HTMLElement | null>,
  isHeld: boolean,
  isTrapped: boolean,
): void => {
  // Before the dialog is on the page, as one of its fields may take the focus at once.
  const [openers] = useState(findOpeners);
  const isFree = useEffectEvent(() => !isTrapped);

  useEffect(() => {
    const dialog = box.current;
    const element = dialog?.parentElement;
    if (!isHeld || !dialog || !element) return;

    if (!element.contains(document.activeElement)) dialog.focus({ preventScroll: true });
    const holder = { element, openers };
    holders.push(holder);

    const keep = (event: KeyboardEvent) => {
      const active = document.activeElement ?? document.body;
      if (event.key !== 'Tab' || holders.at(-1) !== holder || isFree()) return;
      // The note of a tooltip stands outside, and Tab leads from there back to its element.
      if (active.closest('[popover]')) return;
      const stops = [...element.querySelectorAll<HTMLElement>(STOPS)].filter(
        (stop) => stop.tabIndex >= 0 && stop.checkVisibility({ visibilityProperty: true }),
      );
      const side = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
      const hasNext = stops.some(
        (stop) => active.compareDocumentPosition(stop) & side && !isSameGroup(stop, active),
      );
      if (hasNext && element.contains(active)) return;
      event.preventDefault();
      (stops.at(event.shiftKey ? -1 : 0) ?? dialog).focus();
    };
    document.addEventListener('keydown', keep);

    return () => {
      document.removeEventListener('keydown', keep);
      holders.splice(holders.indexOf(holder), 1);
      // Unless the next dialog has it already.
      if (document.activeElement === document.body)
        openers.find((opener) => opener.isConnected)?.focus({ preventScroll: true });
    };
  }, [box, isHeld, openers]);
};
