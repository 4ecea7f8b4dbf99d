import { guideArticleMap } from '@orvel/content';

/** An article is a module, so that only its first load costs anything. */
export const loadGuideMarkdown = async (id: string, language = 'en'): Promise<string> => {
  const load = guideArticleMap[`./${language}${id}`];
  if (!load) throw new Error(`There is no article ${id} in the language "${language}".`);
  return load();
};
