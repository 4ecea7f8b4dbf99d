import { useCallback, useRef } from 'react';

const DELAY = 300;

/** Runs work after a pause. A newer call drops the waiting one, whose promise never settles. */
export const useDebounce = () => {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  return useCallback(async <Result>(work: () => Result, delay = DELAY): Promise<Awaited<Result>> => {
    clearTimeout(timer.current);
    await new Promise((resolve) => {
      timer.current = setTimeout(resolve, delay);
    });
    return await work();
  }, []);
};
