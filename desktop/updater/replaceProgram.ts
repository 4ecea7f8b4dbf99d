import { createHash } from 'node:crypto';
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';

export const hashOf = (content: Buffer): string => createHash('sha256').update(content).digest('hex');

/** Puts the verified download in the program's place, in one step or not at all. */
export const replaceProgram = (program: string, downloadedFile: string, hash: string): void => {
  const content = readFileSync(downloadedFile);
  if (hashOf(content) !== hash) throw new Error('The update has changed since it was verified.');
  const beside = `${program}.${process.pid}.new`;
  try {
    writeFileSync(beside, content, { mode: 0o755, flag: 'wx', flush: true });
    renameSync(beside, program);
  } finally {
    rmSync(beside, { force: true });
  }
};
