export { App } from './App.ts';
export type { AppWindow, Bounds } from './AppWindow.ts';
export { ipc } from './ipc.ts';
export type { Network, RequestAnswer, RequestDetails } from './Network.ts';
export { isExternalAddress, openExternal } from './openExternal.ts';
export type { PageApi } from './page/exposeApi.ts';
export { spawnBound } from './spawnBound.ts';
