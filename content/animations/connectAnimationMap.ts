/** An animation in the Lottie format, for a player to read. */
export type ConnectAnimation = Record<string, unknown>;

const files = import.meta.glob<ConnectAnimation>('./*_connect.json', {
  base: './assets',
  import: 'default',
});

/** Fetches "./k1_connect.json" or "./ks_connect.json" when it is first asked for. */
export const connectAnimationMap = (key: string): Promise<ConnectAnimation> =>
  Object.hasOwn(files, key)
    ? files[key]!()
    : Promise.reject(Object.assign(new Error(`Cannot find module '${key}'`), { code: 'MODULE_NOT_FOUND' }));
