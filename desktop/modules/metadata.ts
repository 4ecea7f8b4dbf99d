/*
 * Reads and writes label files for the page and offers it sealing and unsealing of secrets. File
 * requests are checked by getPath before the disk is touched, and answer turns whatever is thrown
 * into a reply with success set to false.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { userDataPath } from '../environment.ts';
import { ipc } from '../shell/index.ts';
import { createSealer, systemKeyring } from '../storage/sealText.ts';
import { writeWhole } from '../writeWhole.ts';
import type { ModuleEntry } from './ModuleContext.ts';

/**
 * Neither a slash nor a second dot can match, so the name stays within the labels folder.
 */
const FILE_NAME = /^[\da-f]{64}\.mtdt$/;
/**
 * Buffer.from stops silently at a bad or unpaired digit: abc would be stored as the single byte
 * ab.
 */
const WHOLE_BYTES = /^(?:[\da-f]{2})*$/i;

type Answer = { success: true; payload?: string } | { success: false; error: string };

/** The label file's path, which the page can't lead anywhere else. */
const getPath = (request: unknown): string => {
  const { file } = (request ?? {}) as { file?: unknown };
  if (typeof file !== 'string' || !FILE_NAME.test(file))
    throw new Error('This is not the name of a label file');
  return join(userDataPath, 'labels', file);
};

const answer = async (operation: () => Promise<Answer> | Answer): Promise<Answer> => {
  try {
    // The await keeps a rejected promise inside this try.
    return await operation();
  } catch (error) {
    return { success: false, error: (error as Error).message };
  }
};

const read = (request: unknown) =>
  answer(async () => {
    const path = getPath(request);
    try {
      return { success: true, payload: (await readFile(path)).toString('hex') };
    } catch (error) {
      // A file that doesn't exist yet is a success without a payload, which tells it from an empty
      // one.
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return { success: true };
      throw error;
    }
  });

const write = (request: unknown) =>
  answer(() => {
    // This comes first: it throws for a null request, which the next line could not take apart.
    const path = getPath(request);
    const { content } = request as { content?: unknown };
    if (typeof content !== 'string' || !WHOLE_BYTES.test(content))
      throw new Error('The content of a label file has to be whole bytes in hexadecimal');
    writeWhole(path, Buffer.from(content, 'hex'));
    return { success: true };
  });

const enter: ModuleEntry = () => {
  ipc.handle('metadata/read', read);
  ipc.handle('metadata/write', write);
  const sealer = createSealer(systemKeyring);
  ipc.handle('secret/seal', sealer.seal);
  ipc.handle('secret/unseal', sealer.unseal);
};

export default enter;
