/*
 * Starts the periodic check and picks the dialog that fits the updater's state in the store. The
 * dialogs are loaded lazily, which is why they are rendered inside Suspense, and each gets a
 * callback that sets the update window to hidden.
 */
import { type ComponentType, Suspense, useEffect } from 'react';
import {
  checkForUpdates,
  listenToUpdater,
  setUpdateWindow,
} from '../../actions/updates/desktopUpdateActions.ts';
import { lazyScreen } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { UpdateState } from '../../state/DesktopUpdateState.ts';
import { selectIsUpdateVisible } from '../../utils/updates/updateSelectors.ts';
import type { UpdateModalProps } from './UpdateModal.tsx';

const CHECK_INTERVAL = 3_600_000;

const MODALS: Partial<Record<UpdateState, ComponentType<UpdateModalProps>>> = {
  downloading: lazyScreen(() => import('./Downloading.tsx'), 'Downloading'),
  ready: lazyScreen(() => import('./Ready.tsx'), 'Ready'),
  'early-access-enable': lazyScreen(() => import('./EarlyAccessEnable.tsx'), 'EarlyAccessEnable'),
  'early-access-disable': lazyScreen(() => import('./EarlyAccessDisable.tsx'), 'EarlyAccessDisable'),
};

/** Looks for updates every hour, and shows the updater's dialogs. */
export const DesktopUpdater = () => {
  const actions = useActions({ checkForUpdates, listenToUpdater, setUpdateWindow });
  const enabled = useSelector(({ desktopUpdate }) => desktopUpdate.enabled);
  // Gives false while the window is hidden, and otherwise the state by which the dialog is looked
  // up.
  const shown = useSelector((state) => selectIsUpdateVisible(state) && state.desktopUpdate.state);

  // Runs once after mounting. What the action returns is handed to React as the effect's cleanup.
  useEffect(actions.listenToUpdater, []);
  useEffect(() => {
    if (!enabled) return;
    actions.checkForUpdates();
    const timer = setInterval(() => actions.checkForUpdates(), CHECK_INTERVAL);
    return () => clearInterval(timer);
  }, [enabled, actions]);

  // States without an entry in the table give undefined, and nothing is drawn.
  const Modal = shown && MODALS[shown];
  return <Suspense>{Modal && <Modal hideWindow={() => actions.setUpdateWindow('hidden')} />}</Suspense>;
};
