import type { Features } from '@orvel/connect';

/** Old firmware doesn't know the field, and is never locked. */
export const isUnlocked = ({ unlocked }: Pick<Features, 'unlocked'>): boolean =>
  typeof unlocked === 'boolean' ? unlocked : true;
