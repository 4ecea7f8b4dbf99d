import { orvelInit } from './actions/orvel/orvelActions.ts';
import { CORE_PAGE } from './actions/start/initConnect.ts';
import type { AppStore } from './actions/Thunk.ts';
import { createAppRoot } from './createAppRoot.ts';
import { createServices } from './services/createServices.ts';
import { createToastHost } from './services/createToastHost.ts';
import type { AppState } from './state/AppState.ts';
import { createAppStore } from './store/createAppStore.ts';
import { AppRoot } from './views/root/AppRoot.tsx';

/** Makes the services and the store, starts the application and shows it in the page's element "app". */
export const mountApp = (firstState?: AppState): AppStore => {
  const toasts = createToastHost();
  const services = createServices(toasts);
  const store = createAppStore(services, firstState);
  // The database and the core's code are on their way while the first screen is drawn.
  store.dispatch(orvelInit());
  services.connect.preload(CORE_PAGE);
  createAppRoot().render(
    <AppRoot store={store} history={services.history} desktop={services.desktop} toasts={toasts} />,
  );
  return store;
};
