import { pathUtils } from '../utils/index.ts';
import { validateParams } from '../utils/validateParams.ts';

/** The path of an account, or of something in it. */
export const readPath = (item: { path: string | number[] }) => {
  validateParams(item, [{ name: 'path', obligatory: true }]);
  return { address_n: pathUtils.validatePath(item.path, 3) };
};
