import type { ModuleEntry } from '../ModuleContext.ts';
import { ipc } from '../shell/index.ts';

const enter: ModuleEntry = ({ store }) => ipc.on('store/clear', () => store.clear());

export default enter;
