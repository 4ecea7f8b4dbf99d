import type { ModuleEntry } from '../loadModules.ts';

const enter: ModuleEntry = () => {};

export default enter;
