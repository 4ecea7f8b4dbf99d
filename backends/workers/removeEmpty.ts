/** Drops the fields without a value, at every depth; gives the same record back. */
export const removeEmpty = <T>(record: T): T => {
  if (typeof record !== 'object' || record === null) return record;
  if (Array.isArray(record)) {
    for (const element of record) removeEmpty(element);
    return record;
  }
  for (const key of Object.keys(record)) {
    const value = (record as Record<string, unknown>)[key];
    if (value === undefined) delete (record as Record<string, unknown>)[key];
    else removeEmpty(value);
  }
  return record;
};
