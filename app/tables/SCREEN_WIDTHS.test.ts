import { variables } from '@orvel/components';
import { expect, test } from 'vitest';
import { SCREEN_WIDTHS } from './SCREEN_WIDTHS.ts';

// The state doesn't load the kit for five numbers.
test('the state and the styles agree about the sizes of a window', () => {
  const widths = Object.entries(SCREEN_WIDTHS).map(([size, width]) => [size, `${width}px`]);
  expect(Object.fromEntries(widths)).toEqual(variables.SCREEN_SIZE);
});
