import { existsSync, lstatSync, type RmOptions, type rmSync, statSync } from 'node:fs';

/**
 * Node.js 24.0 to 24.12 looks behind the link that `rmSync` is to remove: one that leads nowhere stays, and one that
 * leads to a folder is taken for it.
 */
export const removeAsNode24 = (remove: typeof rmSync, path: string, options?: RmOptions): void => {
  if (lstatSync(path, { throwIfNoEntry: false })?.isSymbolicLink()) {
    if (!existsSync(path)) return;
    if (statSync(path).isDirectory() && !options?.recursive) throw new Error(`Path is a directory: ${path}`);
  }
  remove(path, options);
};
