import { useRef, useState } from 'react';

/** Runs one piece of work at a time: what is started meanwhile, by a double click, is dropped. */
export const useBusy = () => {
  const [isBusy, setIsBusy] = useState(false);
  const isRunning = useRef(false);
  const run = async <Result>(work: () => Promise<Result>): Promise<Result | undefined> => {
    if (isRunning.current) return undefined;
    isRunning.current = true;
    setIsBusy(true);
    try {
      return await work();
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  };
  return [isBusy, run] as const;
};
