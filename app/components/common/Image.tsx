/*
 * Turns a picture's name into an `img` with its resolved address, or into nothing for an unknown
 * name.
 */
import { cx } from '@orvel/components';
import type { ComponentProps } from 'react';
import { type ImageName, PNG_IMAGES, SVG_IMAGES } from '../../tables/IMAGES.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import styles from './Image.module.css';

export interface ImageProps extends Omit<ComponentProps<'img'>, 'src' | 'srcSet'> {
  image: ImageName;
}

/**
 * Filled once, when the module loads. A Map has no inherited keys, so a name such as `toString`
 * finds nothing, as it would not in a plain object.
 */
const URLS = new Map([
  ...Object.entries(PNG_IMAGES).map(
    ([name, file]) => [name, resolveStaticPath(`images/png/${file}`)] as const,
  ),
  ...Object.entries(SVG_IMAGES).map(
    ([name, file]) => [name, resolveStaticPath(`images/svg/${file}`)] as const,
  ),
]);

/** A picture by its name. Without `alt` it is decoration, which screen readers skip. */
export const Image = ({ image, alt = '', className, ...rest }: ImageProps) => {
  const url = URLS.get(image);
  if (!url) return null;
  // The double-size file is an entry of its own under the name plus `_2x`. Without one, `srcSet`
  // is undefined and React leaves the attribute out.
  const doubleUrl = URLS.get(`${image}_2x`);
  return (
    <img
      {...rest}
      src={url}
      srcSet={doubleUrl && `${url} 1x, ${doubleUrl} 2x`}
      alt={alt}
      className={cx(styles.image, className)}
    />
  );
};
