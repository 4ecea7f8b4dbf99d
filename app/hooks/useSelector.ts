import { shallowEqual, useSelector as useStoreSelector } from 'react-redux';
import type { AppState } from '../state/AppState.ts';

/** Compares one level deep, so that a selector may gather several fields in a fresh record. */
export const useSelector = <Selected>(
  select: (state: AppState) => Selected,
  isEqual: (a: Selected, b: Selected) => boolean = shallowEqual,
): Selected => useStoreSelector(select, isEqual);
