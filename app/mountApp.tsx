import { createRoot } from 'react-dom/client';
import type { AppStore } from './actions/Thunk.ts';
import { createServices } from './services/createServices.ts';
import { createToastHost } from './services/createToastHost.ts';
import type { AppState } from './state/AppState.ts';
import { createAppStore } from './store/createAppStore.ts';
import { AppRoot } from './views/root/AppRoot.tsx';

/** Makes the services and the store, and shows the application in the page's element "app". */
export const mountApp = (firstState?: AppState): AppStore => {
  const toasts = createToastHost();
  const services = createServices(toasts);
  const store = createAppStore(services, firstState);
  createRoot(document.getElementById('app')!).render(
    <AppRoot store={store} history={services.history} desktop={services.desktop} toasts={toasts} />,
  );
  return store;
};
