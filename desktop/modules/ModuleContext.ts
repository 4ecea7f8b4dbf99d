import type { RequestInterceptor } from '../network/RequestInterceptor.ts';
import type { AppWindow } from '../shell/index.ts';
import type { Store } from '../storage/createStore.ts';

/** What every module of the main process gets. */
export interface ModuleContext {
  mainWindow: AppWindow;
  /** The address that the window loads. */
  src: string;
  store: Store;
  interceptor: RequestInterceptor;
}

/** Registers a module's channels and handlers; what it starts goes on by itself. */
export type ModuleEntry = (context: ModuleContext) => void | Promise<void>;
