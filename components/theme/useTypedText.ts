import { useRef } from 'react';

const PAUSE = 800;

/** Joins the keys pressed in one go, so that a list can jump to what they spell. */
export const useTypedText = () => {
  const last = useRef({ time: 0, text: '' });
  return (key: string): string => {
    const time = Date.now();
    const text = time - last.current.time > PAUSE ? key : last.current.text + key;
    last.current = { time, text };
    return text;
  };
};
