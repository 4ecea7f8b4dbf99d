/*
 * Shows blog posts in steps of three, and nothing at all until at least two have loaded. The
 * number of visible posts drives everything: NewsFeed passes it on, increased by one, to
 * useNewsPosts, which fetches the whole longer list anew whenever it changes.
 */
import { Button, Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect, useState } from 'react';
import { LinkButton } from '../../components/common/LinkButton.tsx';
import { Section } from '../../components/common/Section.tsx';
import { useExternalLink } from '../../hooks/useExternalLink.ts';
import { fetchNewsPosts, type Post } from '../../services/fetchNewsPosts.ts';
import { URLS } from '../../tables/URLS.ts';
import styles from './NewsFeed.module.css';

const STEP = 3;

/** None while the service has nothing usable to show. */
const useNewsPosts = (count: number) => {
  // Keeps the former posts while a longer list is loading, so the section doesn't vanish in
  // between.
  const [posts, setPosts] = useState<Post[]>([]);
  useEffect(() => {
    const request = new AbortController();
    // A failed request counts as an empty list. Aborting rejects as well, so the signal is checked
    // after the catch; otherwise a cancelled request would clear the posts.
    void fetchNewsPosts(count, request.signal)
      .catch(() => [])
      .then((loaded) => request.signal.aborted || setPosts(loaded.length > 1 ? loaded : []));
    // Runs on a new count and on unmounting, so a late answer can't overwrite a newer one.
    return () => request.abort();
  }, [count]);
  return posts;
};

const NewsPost = ({ post, index }: { post: Post; index: number }) => (
  <a
    className={styles.post}
    href={useExternalLink(post.link)}
    target="_blank"
    rel="noopener noreferrer"
    data-test={`@dashboard/news/post/${index}`}
  >
    <img src={useExternalLink(post.thumbnail)} alt="" loading="lazy" />
    <span className={styles.title}>{post.title}</span>
    <span className={styles.description}>{post.description}</span>
    <span className={styles.more}>
      <Translation id="TR_READ_MORE" />
      <Icon icon="EXTERNAL_LINK" size={14} color="currentColor" />
    </span>
  </a>
);

/**
 * With the limit of 9 the count goes 3, 6, 9; then 9 + 3 exceeds the limit and the button
 * disappears.
 */
export const NewsFeed = ({ maxVisibleCount = 9 }: { maxVisibleCount?: number }) => {
  const [visibleCount, setVisibleCount] = useState(STEP);
  // One more than are shown tells whether there are older ones.
  const posts = useNewsPosts(visibleCount + 1);
  if (!posts.length) return null;

  return (
    <Section
      heading={<Translation id="TR_WHATS_NEW" />}
      actions={
        <LinkButton variant="tertiary" isWhite icon="MEDIUM" href={URLS.BLOG_URL}>
          <Translation id="TR_OPEN_IN_MEDIUM" />
        </LinkButton>
      }
    >
      <div className={styles.posts}>
        {posts.slice(0, visibleCount).map((post, index) => (
          <NewsPost key={post.link} post={post} index={index} />
        ))}
      </div>
      {posts.length > visibleCount && visibleCount + STEP <= maxVisibleCount && (
        <div className={styles.older}>
          <Button
            variant="tertiary"
            isWhite
            onClick={() => setVisibleCount(visibleCount + STEP)}
            data-test="@dashboard/news/show-older-news-button"
          >
            <Translation id="TR_SHOW_OLDER_NEWS" />
          </Button>
        </div>
      )}
    </Section>
  );
};
