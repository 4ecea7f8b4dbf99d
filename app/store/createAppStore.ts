/*
 * Builds the Redux store and hands each middleware the services, with `connect` replaced by a
 * client that locks the device during its calls. The lock and the calls to follow come back into
 * the same store as actions, so client and store depend on each other.
 */
import { applyMiddleware, compose, legacy_createStore, type Middleware, type StoreEnhancer } from 'redux';
import { followCall } from '../actions/device/walletCalls.ts';
import { lockDevice } from '../actions/orvel/orvelActions.ts';
import type { AppStore } from '../actions/Thunk.ts';
import { MIDDLEWARES } from '../middlewares/MIDDLEWARES.ts';
import { rootReducer } from '../reducers/rootReducer.ts';
import type { Services } from '../services/Services.ts';
import type { AppState } from '../state/AppState.ts';
import { lockDeviceCalls } from './lockDeviceCalls.ts';

declare global {
  /** The developers' inspector, where its extension is installed. */
  var __REDUX_DEVTOOLS_EXTENSION_COMPOSE__:
    | ((options: { actionsDenylist: string[] }) => typeof compose)
    | undefined;
}

/** The one store of a page. */
export const createAppStore = (services: Services, preloadedState?: AppState): AppStore => {
  // Both callbacks name `store` before it is declared. That works because they run only when a
  // device call is made, so no middleware may make one while it is being set up.
  const connect = lockDeviceCalls(services.connect, {
    setLock: (isLocked) => void store.dispatch(lockDevice(isLocked)),
    follow: (call, place) => store.dispatch(followCall(call, place)),
  });
  const chain = MIDDLEWARES.map(
    (middleware): Middleware =>
      (api) =>
        middleware(api as AppStore, { ...services, connect }) as ReturnType<Middleware>,
  );
  const inspect = globalThis.__REDUX_DEVTOOLS_EXTENSION_COMPOSE__?.({ actionsDenylist: ['@log/add'] });
  const enhancer = (inspect ?? compose)(applyMiddleware(...chain)) as StoreEnhancer;
  const store = legacy_createStore(rootReducer as never, preloadedState as never, enhancer) as AppStore;
  return store;
};
