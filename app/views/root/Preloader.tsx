/*
 * Chooses between whole-window screens and the framed page by a chain of early returns, where the
 * first match wins. Fatal and database errors come first, then a foreground application, then
 * loading, prerequisites and an unknown route. Only when none of these applies does the ordinary
 * page appear, with a modal or the discovery loader above it. A foreground application is handed
 * the open modal and the prerequisite as props, since it is shown before either is dealt with
 * here.
 */
import { type ReactNode, Suspense } from 'react';
import { closeModalApp, getBackgroundRoute } from '../../actions/router/closeModalApp.ts';
import { PrerequisitesGuide } from '../../components/device/PrerequisitesGuide.tsx';
import { WelcomeLayout } from '../../components/device/WelcomeLayout.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDiscovery } from '../../hooks/useDiscovery.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';
import type { ForegroundAppName } from '../../tables/ROUTES.ts';
import { getPrerequisite } from '../../utils/device/getPrerequisite.ts';
import { selectIsUpdateVisible } from '../../utils/updates/updateSelectors.ts';
import { OrvelLayout } from './frame/OrvelLayout.tsx';
import {
  DatabaseUpgradeModal,
  DiscoveryLoader,
  InitialLoading,
  NotFound,
  UnreadableDatabase,
} from './gateScreens.tsx';
import { ModalManager } from './ModalManager.tsx';
import { FOREGROUND_APPS } from './screens.ts';

const PrerequisiteScreen = ({ prerequisite }: { prerequisite: Prerequisite }) => (
  <WelcomeLayout>
    <PrerequisitesGuide prerequisite={prerequisite} padded allowSwitchDevice />
  </WelcomeLayout>
);

interface PreloaderProps {
  children: ReactNode;
}

/** The gate: decides what the window shows. */
export const Preloader = ({ children }: PreloaderProps) => {
  // The updater's dialog stands alone.
  const hideModals = useSelector(selectIsUpdateVisible);
  const actions = useActions({ closeModalApp, getBackgroundRoute });
  const { getDiscoveryStatus } = useDiscovery();
  const { isReady, error, dbError, route, cancelable, isModalOpen } = useSelector(
    ({ orvel, router, modal }) => ({
      isReady: router.loaded && orvel.loaded && !!orvel.transport,
      error: orvel.error,
      dbError: orvel.dbError,
      route: router.route,
      cancelable: !!router.params && 'cancelable' in router.params,
      isModalOpen: modal.context !== '@modal/context-none',
    }),
  );
  const prerequisite = useSelector(getPrerequisite);

  // Throwing while rendering passes the error to the nearest error boundary. The hooks stay above
  // this line, because React needs the same hooks to run on every render, whichever return is
  // taken.
  if (error) throw new Error(error);
  if (dbError === 'unreadable') return <UnreadableDatabase />;
  if (dbError) return <DatabaseUpgradeModal variant={dbError} />;

  // The frame keeps its place in the tree, so that the page stays mounted under whatever opens above it.
  const show = (above: ReactNode) => (
    <>
      {!route?.isFullscreenApp && <OrvelLayout>{children}</OrvelLayout>}
      {above}
    </>
  );

  // The cast only satisfies the lookup: the app of an ordinary page has no entry, gives undefined
  // and falls through to the checks below.
  const App = route && FOREGROUND_APPS[route.app as ForegroundAppName];
  // This stands before the `isReady` check, so a foreground application opens even while the rest
  // is loading or a prerequisite is unmet.
  if (App && !hideModals) {
    return show(
      <Suspense>
        <App
          cancelable={cancelable}
          onCancel={() => actions.closeModalApp()}
          closeModalApp={actions.closeModalApp}
          getBackgroundRoute={actions.getBackgroundRoute}
          modal={isModalOpen ? <ModalManager background={false} /> : undefined}
          prerequisite={prerequisite}
        />
      </Suspense>,
    );
  }
  if (!isReady) return <InitialLoading />;
  if (prerequisite) return <PrerequisiteScreen prerequisite={prerequisite} />;
  if (!route) return <NotFound />;
  // With the updater visible the page stays, but neither modal nor loader is drawn over it.
  if (hideModals) return show(null);
  // An open modal takes precedence over the loader. With no modal open and nothing to confirm,
  // `ModalManager` simply renders nothing.
  const isConfirming = getDiscoveryStatus()?.type === 'auth-confirm';
  return show(isConfirming && !isModalOpen ? <DiscoveryLoader /> : <ModalManager />);
};
