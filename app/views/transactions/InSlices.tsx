import { type ReactNode, useDeferredValue } from 'react';

/** Renders much a moment later, in slices between which the page still answers. */
export const InSlices = ({ children }: { children: ReactNode }) => useDeferredValue(children, null);
