import { useEffect, useState } from 'react';

/** Whether the key of that name is held down, wherever the focus is. */
export const useKeyPress = (key: string): boolean => {
  const [wanted] = useState(key);
  const [isDown, setIsDown] = useState(false);

  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      // A repeated event belongs to a press that began before this widget was there.
      if (event.key === wanted && !event.repeat) setIsDown(true);
    };
    const release = (event: KeyboardEvent) => {
      if (event.key === wanted) setIsDown(false);
    };
    // A key let go while another window has the focus is never reported here.
    const leave = () => setIsDown(false);
    window.addEventListener('keydown', press);
    window.addEventListener('keyup', release);
    window.addEventListener('blur', leave);
    return () => {
      window.removeEventListener('keydown', press);
      window.removeEventListener('keyup', release);
      window.removeEventListener('blur', leave);
    };
  }, [wanted]);

  return isDown;
};
