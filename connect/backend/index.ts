export type { Blockchain } from './Blockchain.ts';
export { dispose, findBackend, initBlockchain, isBackendSupported, setCustomBackend } from './backends.ts';
