/*
 * Keeps the document's title and meta tags in step with the mounted `PageHead` components. Each
 * adds its values to the shared `heads` list in an effect and removes them on cleanup, and
 * `applyHead` then writes out the last entry.
 */
import { useTranslation } from '@orvel/content';
import { useEffect } from 'react';
import { STATIC_PICTURES } from '../../tables/IMAGES.ts';
import { URLS } from '../../tables/URLS.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';

interface Head {
  title: string;
  description: string;
  image: string;
  url: string;
}

/** The heads that are mounted; the last one holds. */
const heads: Head[] = [];

/**
 * Reuses a tag that is already there, so repeated calls don't pile up duplicates. Names with `og:`
 * are kept under `property`, the others under `name`.
 */
const setMeta = (name: string, content: string) => {
  const attribute = name.startsWith('og:') ? 'property' : 'name';
  const meta =
    document.head.querySelector(`meta[${attribute}="${name}"]`) ??
    document.head.appendChild(document.createElement('meta'));
  meta.setAttribute(attribute, name);
  meta.setAttribute('content', content);
};

const applyHead = () => {
  const head = heads.at(-1);
  // With no head left, the last values stay in the document.
  if (!head) return;
  document.title = head.title;
  setMeta('title', head.title);
  setMeta('description', head.description);
  setMeta('og:type', 'website');
  setMeta('twitter:card', 'summary_large_image');
  // The keys of `Head` double as tag names: `title` gives `og:title` and `twitter:title`. A field
  // added there becomes two more tags.
  for (const [key, content] of Object.entries(head)) {
    setMeta(`og:${key}`, content);
    setMeta(`twitter:${key}`, content);
  }
};

/** The window's title and the document's description, for as long as it is mounted. */
export const PageHead = ({
  title = 'Vexlon Orvel',
  description: ownDescription,
  image = URLS.ORVEL_URL + resolveStaticPath(STATIC_PICTURES.SOCIAL_CARD),
  url = URLS.ORVEL_URL,
}: Partial<Head>) => {
  const { translationString } = useTranslation();
  const description = ownDescription ?? translationString('TR_ORVEL_META_DESCRIPTION');
  // When a value changes, the cleanup runs first and the new head goes to the end of the list, so
  // it takes over even from one mounted later.
  useEffect(() => {
    const head = { title, description, image, url };
    heads.push(head);
    applyHead();
    return () => {
      // Found by identity instead of popped, since heads needn't unmount in reverse order.
      heads.splice(heads.indexOf(head), 1);
      applyHead();
    };
  }, [title, description, image, url]);
  return null;
};
