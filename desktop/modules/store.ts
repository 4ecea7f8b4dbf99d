/*
 * Clears stored data on the page's messages: the store as the message comes, the profile through
 * `deleteAtNextStart`, wholly or for `Default/IndexedDB`.
 */
import { app } from '../environment.ts';
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ store }) => {
  ipc.on('store/clear', () => store.clear());
  ipc.on('profile/clear', () => app.deleteAtNextStart());
  ipc.on('profile/clear-old-database', () => app.deleteAtNextStart('Default/IndexedDB'));
};

export default enter;
