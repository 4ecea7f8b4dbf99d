/*
 * Asks the font for digits of equal width, so that numbers line up.
 */
import type { ReactNode } from 'react';

export const TabularNums = ({ children }: { children?: ReactNode }) => (
  <span style={{ fontVariantNumeric: 'tabular-nums' }}>{children}</span>
);
