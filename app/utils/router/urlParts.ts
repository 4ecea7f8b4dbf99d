/** The page runs at the root of its origin. */
export const stripBasePath = (url: string): string => url;

/** The path that routes are compared with: without the hash and without a "/" at its end. */
export const routePathOfUrl = (url: string): string => {
  const [path = ''] = stripBasePath(url).split('#');
  return path.length > 1 && path.endsWith('/') ? path.slice(0, -1) : path;
};

/** The parameters that stand in the hash, parted by "/". */
export const getHashSegments = (url: string): string[] => {
  const start = url.indexOf('#');
  return start < 0
    ? []
    : url
        .slice(start + 1)
        .split('/')
        .filter(Boolean);
};
