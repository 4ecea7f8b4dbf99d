/** Seconds since 1970: counters that start with it never fall behind an earlier device's. */
export const now = () => Math.floor(Date.now() / 1000);
