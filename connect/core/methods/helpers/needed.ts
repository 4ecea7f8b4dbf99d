import type { ParamSchemaEntry } from '../../../utils/validateParams.ts';

/** The rules for fields of one type that may not be absent. */
export const needed = (type: ParamSchemaEntry['type'], ...names: string[]): ParamSchemaEntry[] =>
  names.map((name) => ({ name, type, obligatory: true }));
