import type { ModuleEntry } from '../start/ModuleContext.ts';

const enter: ModuleEntry = () => {};

export default enter;
