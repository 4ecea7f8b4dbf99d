export interface PageHistory {
  readonly location: { pathname: string; hash: string };
  push(url: string): void;
  go(delta: number): void;
  /** Hears of every change, told whether it was a step through the history. Returns the way to stop. */
  listen(listener: (isStep: boolean) => void): () => void;
}

/** The page's own history, which also tells of what is pushed onto it. */
export const createPageHistory = (page: Window = window): PageHistory => {
  const listeners = new Set<(isStep: boolean) => void>();
  const tell = (isStep: boolean) => {
    for (const listener of listeners) listener(isStep);
  };
  page.addEventListener('popstate', () => tell(true));
  return {
    get location() {
      const { pathname, hash } = page.location;
      return { pathname, hash };
    },
    push: (url) => {
      page.history.pushState(null, '', url);
      tell(false);
    },
    go: (delta) => page.history.go(delta),
    listen: (listener) => {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
};
