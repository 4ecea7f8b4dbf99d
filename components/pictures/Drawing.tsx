/*
 * Gets an SVG from loadDrawing and places a copy in a span whose content React doesn't manage.
 */
import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { loadDrawing } from './loadDrawing.ts';

interface Props {
  url: string | undefined;
  width?: string;
  height?: string;
  fill?: string;
  className?: string;
  style?: CSSProperties;
}

/** Puts the drawing itself into the page, not an image of it, so that it takes colours from there. */
export const Drawing = ({ url, width, height, fill, className, style }: Props) => {
  const box = useRef<HTMLSpanElement>(null);

  // Runs before the browser paints, so a drawing already in the cache appears without a flash of
  // the placeholder.
  useLayoutEffect(() => {
    const show = (drawing: SVGElement) => {
      // The cache keeps one element for each address, and a node can stand in only one place;
      // without the copy a second icon would take it from the first.
      const copy = drawing.cloneNode(true) as SVGElement;
      for (const [name, value] of Object.entries({ width, height, fill }))
        if (value) copy.setAttribute(name, value);
      box.current?.replaceChildren(copy);
    };
    const drawing = url ? loadDrawing(url) : undefined;
    if (drawing instanceof SVGElement) {
      show(drawing);
      return;
    }
    const empty = document.createElement('span');
    empty.className = 'loading';
    box.current?.replaceChildren(empty);
    // A load that ends after unmounting or a change of props must not overwrite what is shown now.
    let isWanted = true;
    drawing?.then(
      (loaded) => {
        if (isWanted) show(loaded);
      },
      (error) => console.warn(error),
    );
    return () => {
      isWanted = false;
    };
  }, [url, width, height, fill]);

  return <span ref={box} className={className} style={style} />;
};
