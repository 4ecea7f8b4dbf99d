import type { ModuleEntry } from './ModuleContext.ts';

/** Empty: a crashed page is logged by `event-logging/contents`, and the user starts again; a reload would hide it. */
const enter: ModuleEntry = () => {};

export default enter;
