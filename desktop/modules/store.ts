import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from '../start/ModuleContext.ts';

const enter: ModuleEntry = ({ store }) => ipc.on('store/clear', () => store.clear());

export default enter;
