import { existsSync, readFileSync } from 'node:fs';

/** The whole lines of a file that another program writes, and may only have begun. */
export const readLines = (file: string): string[] =>
  existsSync(file) ? readFileSync(file, 'utf8').split('\n').slice(0, -1) : [];
