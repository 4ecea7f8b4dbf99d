/** The articles, which load on demand, by language and id: "./en/privacy/tor.md". */
export const guideArticleMap: Record<string, (() => Promise<string>) | undefined> = import.meta.glob<string>(
  './*/**/*.md',
  { query: '?raw', import: 'default' },
);
