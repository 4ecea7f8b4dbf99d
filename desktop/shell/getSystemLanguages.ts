/** The user's languages, best first, as tags like "cs-CZ". Variables count in the order that gettext gives them. */
export const getSystemLanguages = (env: NodeJS.ProcessEnv): string[] => {
  const names = [...(env.LANGUAGE ?? '').split(':'), env.LC_ALL || env.LC_MESSAGES || env.LANG || ''];
  const tags = names.flatMap(
    (name) => /^[a-z]{2,3}(_[A-Z]{2})?(?=$|[.@])/.exec(name)?.[0].replace('_', '-') ?? [],
  );
  return [...new Set([...tags, 'en-US', 'en'])];
};
