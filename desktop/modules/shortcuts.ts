import type { ModuleEntry } from './ModuleContext.ts';

/** Empty: the browser has the keys for reloading, zoom and full screen, and `menu` sets the others. */
const enter: ModuleEntry = () => {};

export default enter;
