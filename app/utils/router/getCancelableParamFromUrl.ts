import { getHashSegments } from './urlParts.ts';

/** Whether a foreground application may be left before its end. */
export const getCancelableParamFromUrl = (url: string): { cancelable: true } | undefined =>
  getHashSegments(url)[0] === 'true' ? { cancelable: true } : undefined;
