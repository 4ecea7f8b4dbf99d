/**
 * Fetches blog posts and drops entries that lack a text field or a web link.
 */
const NEWS_URL = 'https://news.vexlon.example';
const TIMEOUT = 20_000;

export interface Post {
  title: string;
  description: string;
  link: string;
  thumbnail: string;
}

/**
 * The link is tested only after every field proved to be a string, which makes the assertions hold
 * even for null.
 */
const isPost = (post: Partial<Post> | null): post is Post =>
  [post?.title, post?.description, post?.link, post?.thumbnail].every((text) => typeof text === 'string') &&
  /^https?:\/\//.test(post!.link!);

/** The newest posts of the makers' blog. */
export const fetchNewsPosts = async (limit: number, signal: AbortSignal): Promise<Post[]> => {
  const response = await fetch(`${NEWS_URL}/posts?limit=${limit}`, {
    signal: AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT)]),
  });
  if (!response.ok) throw new Error(`The news service answered ${response.status}`);
  const posts: unknown = await response.json();
  // Anything but an array counts as no posts.
  return Array.isArray(posts) ? posts.filter(isPost) : [];
};
