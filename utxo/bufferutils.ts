export { BufferReader } from './BufferReader.ts';
export { BufferWriter } from './BufferWriter.ts';
export * from './integers.ts';
