import { validateParams } from '../utils/validateParams.ts';

export type Bundle<Item> = Item | { bundle: Item[] };

/** The requests of a call that may carry one or several. */
export const readBundle = <Item extends object>(payload: Bundle<Item>) => {
  const isBundle = 'bundle' in payload && payload.bundle !== undefined;
  const values = (isBundle ? payload : { bundle: [payload] }) as { bundle: Item[] };
  validateParams(values, [{ name: 'bundle', type: 'array' }]);
  return { isBundle, items: values.bundle };
};
