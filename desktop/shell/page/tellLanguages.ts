/** Runs in the page's own world. From the browser's own list, every server would learn what the user speaks. */
export const tellLanguages = (origin: string, languages: readonly string[]): void => {
  if (location.origin !== origin) return;
  const list = Object.freeze([...languages]);
  Object.defineProperties(navigator, {
    language: { get: () => list[0] },
    languages: { get: () => list },
  });
};
