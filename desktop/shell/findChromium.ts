import { accessSync, constants, readFileSync, realpathSync, statSync } from 'node:fs';
import { basename, delimiter, join } from 'node:path';

/** Best first. */
const NAMES = ['chromium', 'chromium-browser', 'google-chrome'];

/** Ubuntu's package of Chromium is no more than a short script that ends with such a line. */
const SNAP_CALL = /^\s*exec\s+['"]?(\/\S*?snap\/bin\/[\w.-]+)/m;
const MAX_SCRIPT = 4096;

const isFile = (file: string) => {
  try {
    accessSync(file, constants.X_OK);
    return statSync(file).isFile();
  } catch {
    return false;
  }
};

const followScript = (file: string): string => {
  try {
    return (statSync(file).size <= MAX_SCRIPT && SNAP_CALL.exec(readFileSync(file, 'utf8'))?.[1]) || file;
  } catch {
    return file;
  }
};

/** The script stays when its snap is removed, and then starts nothing. */
export const isProgram = (file: string): boolean => isFile(file) && isFile(followScript(file));

/** The name of the snap that a program belongs to: all of them lead to the one program that starts snaps. */
export const findSnap = (program: string): string | undefined => {
  const file = followScript(program);
  return basename(realpathSync(file)) === 'snap' ? basename(file) : undefined;
};

/** The system's Chromium, under the name that PATH has it. A snap, which sees little of the system, comes last. */
export const findChromium = (path = process.env.PATH ?? ''): string | undefined => {
  const folders = path.split(delimiter);
  const found = NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).filter(isProgram);
  return found.find((file) => !findSnap(file)) ?? found[0];
};
