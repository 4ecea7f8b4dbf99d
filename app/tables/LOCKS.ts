/** Who holds the application back, in the list `orvel.locks`: one entry for each holder. */
export const LOCK_ROUTER = 1;
export const LOCK_DEVICE = 2;
export const LOCK_UI = 3;

export type LockId = typeof LOCK_ROUTER | typeof LOCK_DEVICE | typeof LOCK_UI;
