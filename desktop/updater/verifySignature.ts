import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

/** Its licence lets users replace it, so it lies beside the program and not inside. */
const loadOpenPgp = (): Promise<typeof import('openpgp')> =>
  import(/* @vite-ignore */ pathToFileURL(join(import.meta.dirname, 'openpgp.mjs')).href);

interface SignedFile {
  content: Buffer;
  /** Both are armored. */
  signature: string;
  publicKey: string;
  version: string;
}

/** Throws unless the makers have signed this very file, as this very version. */
export const verifySignature = async ({
  content,
  signature,
  publicKey,
  version,
}: SignedFile): Promise<void> => {
  const { createMessage, readKey, readSignature, verify } = await loadOpenPgp();
  const { signatures } = await verify({
    message: await createMessage({ binary: content }),
    signature: await readSignature({ armoredSignature: signature }),
    verificationKeys: await readKey({ armoredKey: publicKey }),
    format: 'binary',
  });
  if (!(await signatures[0]?.verified.catch(() => false))) throw new Error('Invalid signature.');
  // Every old release is signed too, with its known faults.
  const [, line] = content.toString('latin1', 0, 200).split('\n');
  if (line !== `version=${version}`) throw new Error('The file is not the announced version.');
};
