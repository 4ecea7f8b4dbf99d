export interface PageHistory {
  readonly location: { pathname: string; hash: string };
  push(url: string): void;
  go(delta: number): void;
  /** Hears of every change, told whether it was a step through the history. Returns the way to stop. */
  listen(listener: (isStep: boolean) => void): () => void;
  /** A step that `mayLeave` refuses is undone, and no listener hears of it. */
  guard(mayLeave: () => boolean): void;
}

/** The page's own history, which also tells of what is pushed onto it. */
export const createPageHistory = (page: Window = window): PageHistory => {
  const listeners = new Set<(isStep: boolean) => void>();
  const tell = (isStep: boolean) => {
    for (const listener of listeners) listener(isStep);
  };
  let mayLeave = () => true;

  // Entries are numbered, as a step doesn't tell how far it went or which way.
  const numberEntry = (unnumbered: number): number => {
    if (page.history.state?.index === undefined) page.history.replaceState({ index: unnumbered }, '');
    return page.history.state.index;
  };
  let index = numberEntry(0);

  page.addEventListener('popstate', () => {
    const reached = numberEntry(index + 1);
    if (reached === index) return;
    if (!mayLeave()) return page.history.go(index - reached);
    index = reached;
    tell(true);
  });

  return {
    get location() {
      const { pathname, hash } = page.location;
      return { pathname, hash };
    },
    push: (url) => {
      index = numberEntry(index) + 1;
      page.history.pushState({ index }, '', url);
      tell(false);
    },
    go: (delta) => page.history.go(delta),
    listen: (listener) => {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    guard: (check) => {
      mayLeave = check;
    },
  };
};
