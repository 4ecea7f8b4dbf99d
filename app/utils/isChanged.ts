/** By key, the only fields of the values there that count. */
type FieldLists = Record<string, readonly string[]>;

/**
 * The tag tells dates and maps from objects, which typeof doesn't.
 */
const isPlainObject = (value: unknown): value is Record<string, unknown> =>
  Object.prototype.toString.call(value) === '[object Object]';

/**
 * Keeps an array from being compared with an object by its keys.
 */
const getKind = (value: unknown) => {
  if (Array.isArray(value)) return 'array';
  return isPlainObject(value) ? 'object' : 'other';
};

/**
 * A field that the value lacks becomes undefined on both sides alike.
 */
const pick = (value: unknown, fields: readonly string[]) =>
  Object.fromEntries(fields.map((field) => [field, (value as Record<string, unknown>)[field]]));

/** Whether two values differ, however deep. */
export const isChanged = (a: unknown, b: unknown, fieldLists?: FieldLists): boolean => {
  if (a === b) return false;
  // Unequal values of which one is empty, such as null and undefined, have differed by now.
  if (!a || !b || getKind(a) !== getKind(b)) return true;

  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length !== b.length || a.some((value, i) => isChanged(value, b[i], fieldLists));
  }

  if (isPlainObject(a) && isPlainObject(b)) {
    const keys = Object.keys(b);
    if (Object.keys(a).length !== keys.length) return true;
    return keys.some((key) => {
      // With equal counts the names can still differ, as in { a: undefined } and { b: undefined }.
      if (!Object.hasOwn(a, key)) return true;
      // Lists apply to the outermost object's keys, or to objects in an outer array; they aren't
      // handed further down.
      const fields = fieldLists?.[key];
      return fields && a[key] && b[key]
        ? isChanged(pick(a[key], fields), pick(b[key], fields))
        : isChanged(a[key], b[key]);
    });
  }

  return true;
};
