import { createContext, useContext } from 'react';

/**
 * What a screen reader says of the controls that show a picture only. The kit holds no texts of its own, so
 * the application hands them in once, translated.
 */
export interface Names {
  /** Closes a dialog. */
  close?: string;
  /** Gives up an action on the device. */
  cancel?: string;
  /** Empties a field. */
  clear?: string;
  /** Opens a menu. */
  more?: string;
  /** Show the rest of a text, and hide it again. */
  expand?: string;
  collapse?: string;
  /** First and last day of a range. */
  startDate?: string;
  endDate?: string;
  /** Move a calendar and choose what it shows. */
  previousMonth?: string;
  nextMonth?: string;
  month?: string;
  year?: string;
}

export const NamesContext = createContext<Names>({});

export const useNames = (): Names => useContext(NamesContext);
