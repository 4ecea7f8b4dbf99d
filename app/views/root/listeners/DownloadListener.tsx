import { useEffect } from 'react';
import { addToast } from '../../../actions/notifications/addNotification.ts';
import { useActions } from '../../../hooks/useActions.ts';
import type { DesktopApi } from '../../../services/DesktopApi.ts';

/** Long enough to read a path. */
const SHOWN_FOR = 12_000;

/** The window has no download bar: a toast tells where a file went, or that it couldn't be saved. */
export const DownloadListener = ({ desktop }: { desktop?: DesktopApi }) => {
  const actions = useActions({ addToast });
  useEffect(() => {
    desktop?.on('download/ended', ({ file, isSaved }) =>
      actions.addToast({ type: isSaved ? 'file-saved' : 'file-not-saved', file, autoClose: SHOWN_FOR }),
    );
    return () => desktop?.removeAllListeners('download/ended');
  }, [desktop, actions]);
  return null;
};
