import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Best first. */
const NAMES = ['chromium', 'chromium-browser', 'google-chrome'];

export const isProgram = (file: string) => {
  try {
    accessSync(file, constants.X_OK);
    return statSync(file).isFile();
  } catch {
    return false;
  }
};

/** The system's Chromium, under the name that PATH has it. */
export const findChromium = (path = process.env.PATH ?? ''): string | undefined => {
  const folders = path.split(delimiter);
  return NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).find(isProgram);
};
