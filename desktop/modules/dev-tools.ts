import type { ModuleEntry } from './ModuleContext.ts';

/** Empty: the developer tools are the browser's own, which the window's option `hasDevTools` lets open. */
const enter: ModuleEntry = () => {};

export default enter;
