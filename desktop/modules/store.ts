import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ store }) => ipc.on('store/clear', () => store.clear());

export default enter;
