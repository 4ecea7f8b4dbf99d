/*
 * Prepends to the `.js` files below a folder a statement that deletes newer built-ins, so that
 * code relying on them finds them missing even in a recent browser. `remove` is never called here:
 * its source text and the two tables, as JSON, form that statement, which runs when a script is
 * loaded. The files are rewritten in place, so `startApp` passes a copy of the build.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** What scripts have gained since Chromium 132, the oldest browser that the program takes. */
const NEWER = {
  global: ['AsyncDisposableStack', 'DisposableStack', 'Float16Array', 'SuppressedError', 'Temporal'],
  Atomics: ['pause'],
  Error: ['isError'],
  Iterator: ['concat', 'zip', 'zipKeyed'],
  Math: ['f16round', 'sumPrecise'],
  RegExp: ['escape'],
  Uint8Array: ['fromBase64', 'fromHex'],
};
const NEWER_METHODS = {
  Blob: ['bytes', 'textStream'],
  DataView: ['getFloat16', 'setFloat16'],
  Date: ['toTemporalInstant'],
  Element: ['moveBefore', 'setHTML'],
  EventTarget: ['when'],
  IDBObjectStore: ['getAllRecords'],
  Iterator: ['includes', 'join'],
  Map: ['getOrInsert', 'getOrInsertComputed'],
  Uint8Array: ['setFromBase64', 'setFromHex', 'toBase64', 'toHex'],
  WeakMap: ['getOrInsert', 'getOrInsertComputed'],
};

type Names = Record<string, string[]>;

const remove = (own: Names, methods: Names) => {
  const scope = globalThis as unknown as Record<string, Record<string, unknown> | undefined>;
  for (const [owner, names] of Object.entries(own))
    for (const name of names) delete (owner === 'global' ? scope : scope[owner])?.[name];
  // Workers have no `Element`, for one: the optional chain then turns the `delete` into nothing
  // instead of an error.
  for (const [owner, names] of Object.entries(methods))
    for (const name of names) delete (scope[owner]?.prototype as Record<string, unknown> | undefined)?.[name];
};

/** Has every script of a built page, its frames and its workers run as in that browser. */
export const removeNewest = (pages: string): void => {
  // As `remove` travels as text, it may use only its parameters and globals, nothing else from
  // this module.
  const removal = `(${remove})(${JSON.stringify(NEWER)},${JSON.stringify(NEWER_METHODS)});\n`;
  for (const path of readdirSync(pages, { recursive: true, encoding: 'utf8' })) {
    if (!path.endsWith('.js')) continue;
    const file = join(pages, path);
    writeFileSync(file, removal + readFileSync(file, 'utf8'));
  }
};
