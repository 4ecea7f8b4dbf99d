/*
 * Puts together the component tree of the app: the store's providers outside, then the error
 * boundary, then listeners, toasts and updater next to the page itself. The page sits inside
 * `Preloader`, while the listeners are its siblings and so are mounted whatever it renders.
 * Objects made outside React, such as the history and the desktop bridge, come in as props and are
 * handed to the parts that need them.
 */
import { useEffect } from 'react';
import { initCrashReporting } from '../../actions/analytics/crashReportActions.ts';
import type { AppStore } from '../../actions/Thunk.ts';
import { PageHead } from '../../components/common/PageHead.tsx';
import { Providers } from '../../components/common/Providers.tsx';
import type { PageHistory } from '../../services/createPageHistory.ts';
import type { ToastList } from '../../services/createToastHost.ts';
import type { DesktopApi } from '../../services/DesktopApi.ts';
import { ToastContainer } from '../notifications/ToastContainer.tsx';
import { DesktopUpdater } from '../updates/DesktopUpdater.tsx';
import { ConnectedErrorBoundary } from './ErrorBoundary.tsx';
import { CoinProtocolHandler } from './listeners/CoinProtocolHandler.tsx';
import { DownloadListener } from './listeners/DownloadListener.tsx';
import { RouterHandler } from './listeners/RouterHandler.tsx';
import { SystemThemeAndLanguageListener } from './listeners/SystemThemeAndLanguageListener.tsx';
import { TorFetchSwitch } from './listeners/TorFetchSwitch.tsx';
import { WorkLock } from './listeners/WorkLock.tsx';
import { OnlineStatus, WindowSizeListener } from './listeners/windowListeners.tsx';
import { Preloader } from './Preloader.tsx';
import { RouteSwitch } from './RouteSwitch.tsx';
import './global.css';

interface AppRootProps {
  store: AppStore;
  history: PageHistory;
  toasts: ToastList;
  /**
   * Absent when there is no desktop shell; the listeners that receive it have to cope with
   * undefined.
   */
  desktop?: DesktopApi;
}

export const AppRoot = ({ store, history, toasts, desktop }: AppRootProps) => {
  // React runs the effects of children first, so listeners mounted in the same commit are set up
  // by now. Crash reporting is started before the main process is told that the page is ready.
  useEffect(() => {
    store.dispatch(initCrashReporting());
    // The main process waits for this to know that the page isn't hanging.
    desktop?.clientReady();
  }, [store, desktop]);

  // `Providers` must enclose the boundary, which itself dispatches actions. A render error in any
  // listener also replaces the whole content with the error screen.
  return (
    <Providers store={store}>
      <ConnectedErrorBoundary>
        <SystemThemeAndLanguageListener />
        <WindowSizeListener />
        <TorFetchSwitch desktop={desktop} />
        <OnlineStatus />
        <CoinProtocolHandler history={history} desktop={desktop} />
        <DownloadListener desktop={desktop} />
        <RouterHandler history={history} />
        <WorkLock />
        <PageHead />
        <ToastContainer host={toasts} />
        <DesktopUpdater />
        <Preloader>
          <RouteSwitch />
        </Preloader>
      </ConnectedErrorBoundary>
    </Providers>
  );
};
