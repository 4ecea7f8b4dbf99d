import { useEffect } from 'react';
import { useSelector } from '../../../hooks/useSelector.ts';

/** The desktop's shell waits for this lock before it loads another page for a provider's return. */
const WORK_LOCK = 'unfinished-work';

/** Keeps the page from being replaced while a device works or a set-up, an update or a backup is open. */
export const WorkLock = () => {
  const isAtWork = useSelector(({ orvel }) => orvel.locks.length > 0);
  useEffect(() => {
    if (!isAtWork) return;
    let release = () => {};
    const work = new Promise<void>((resolve) => {
      release = resolve;
    });
    navigator.locks?.request(WORK_LOCK, { mode: 'shared' }, () => work).catch(() => {});
    return release;
  }, [isAtWork]);
  return null;
};
