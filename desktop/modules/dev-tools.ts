import type { ModuleEntry } from '../ModuleContext.ts';

const enter: ModuleEntry = () => {};

export default enter;
