import type { InputState } from '@orvel/components';

/** The type of the errors that come from composing, and go with the next request. */
export const COMPOSE_ERROR = 'compose';

const listErrors = (errors: object, prefix = ''): { name: string; type: string }[] =>
  Object.entries(errors).flatMap(([key, entry]) => {
    if (!entry) return [];
    const name = prefix + key;
    return typeof entry.type === 'string' ? [{ name, type: entry.type }] : listErrors(entry, `${name}.`);
  });

export const hasErrors = (errors: object): boolean => listErrors(errors).length > 0;

export const listComposeErrorFields = (errors: object): string[] =>
  listErrors(errors).flatMap(({ name, type }) => (type === COMPOSE_ERROR ? [name] : []));

/** The fields that break a rule of their own. */
export const listInvalidFields = (errors: object): string[] =>
  listErrors(errors).flatMap(({ name, type }) => (type === COMPOSE_ERROR ? [] : [name]));

export const fieldInputState = (error: unknown, value?: string | null): InputState | undefined => {
  if (error) return 'error';
  return value ? 'success' : undefined;
};
