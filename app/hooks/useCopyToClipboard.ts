/*
 * Hands the text to the environment's copy function and raises a toast only when that returns
 * exactly `true`; any other result passes without one.
 */
import { useCallback } from 'react';
import { addToast } from '../actions/notifications/addNotification.ts';
import { copyToClipboard } from '../utils/env/copyToClipboard.ts';
import { useActions } from './useActions.ts';

/** Copies a text and says so in a toast. */
export const useCopyToClipboard = () => {
  const actions = useActions({ addToast });
  return useCallback(
    (text: string) => {
      if (copyToClipboard(text) === true) actions.addToast({ type: 'copy-to-clipboard' });
    },
    [actions],
  );
};
