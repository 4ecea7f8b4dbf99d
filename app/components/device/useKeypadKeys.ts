import { useEffect, useEffectEvent } from 'react';

const DIGIT = /^(?:Digit|Numpad)([1-9])$/;

/**
 * Takes the whole keyboard for a keypad, so that no part of a secret lands in another field. Digits count by
 * their keys, whatever the layout prints on them. A held key counts once.
 */
export const useKeypadKeys = (keys: {
  onDigit(digit: string): void;
  onBackspace(): void;
  onEnter?(): void;
}) => {
  const press = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault();
    if (event.repeat) return;
    const digit = DIGIT.exec(event.code)?.[1];
    if (digit) keys.onDigit(digit);
    else if (event.key === 'Backspace') keys.onBackspace();
    else if (event.key === 'Enter') keys.onEnter?.();
  });
  useEffect(() => {
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);
};
