import { useEffect } from 'react';
import { onBeforePopState, onLocationChange } from '../../../actions/router/onLocationChange.ts';
import { useActions } from '../../../hooks/useActions.ts';
import type { PageHistory } from '../../../services/createPageHistory.ts';

/** Follows the page's address, and refuses steps back and forward while the user has to stay. */
export const RouterHandler = ({ history }: { history: PageHistory }) => {
  const actions = useActions({ onLocationChange, onBeforePopState });
  useEffect(() => {
    history.guard(actions.onBeforePopState);
    return history.listen(() => actions.onLocationChange(history.location.pathname + history.location.hash));
  }, [history, actions]);
  return null;
};
