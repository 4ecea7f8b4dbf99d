/*
 * Checks that replies reach their commands whole, however the pipe cuts the bytes.
 */
import { PassThrough } from 'node:stream';
import { expect, test } from 'vitest';
import { DevTools } from './DevTools.ts';

test.each([1, 7, 1000])('messages are whole when they come in pieces of %i bytes', async (size) => {
  const output = new PassThrough();
  const devTools = new DevTools(new PassThrough(), output);
  const replies = Promise.all([devTools.send('Browser.getVersion'), devTools.send('Browser.getVersion')]);
  // Ids count from 1 in sending order. Pieces of one byte split the two of é, and the unfinished
  // third message must wait unparsed.
  const bytes = Buffer.from('{"id":1,"result":"é"}\0{"id":2,"result":"two"}\0{"id"');
  for (let start = 0; start < bytes.length; start += size) output.write(bytes.subarray(start, start + size));
  expect(await replies).toEqual(['é', 'two']);
});
