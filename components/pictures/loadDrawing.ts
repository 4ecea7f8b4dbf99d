const drawings = new Map<string, SVGElement | Promise<SVGElement>>();

const fetchDrawing = async (url: string): Promise<SVGElement> => {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The drawing ${url} can't be loaded: status ${response.status}`);
  const text = await response.text();
  const drawing = new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
  if (!(drawing instanceof SVGElement)) throw new Error(`The drawing ${url} is no SVG`);
  // A title would show up as a tooltip; the names of pictures come from those who show them.
  drawing.querySelector('title')?.remove();
  drawing.removeAttribute('role');
  drawing.setAttribute('aria-hidden', 'true');
  return drawing;
};

/** A drawing that was fetched before is there at once, so that nothing flickers when it is shown again. */
export const loadDrawing = (url: string): SVGElement | Promise<SVGElement> => {
  const known = drawings.get(url);
  if (known) return known;
  const loading = fetchDrawing(url).then(
    (drawing) => {
      drawings.set(url, drawing);
      return drawing;
    },
    (error) => {
      drawings.delete(url);
      throw error;
    },
  );
  drawings.set(url, loading);
  return loading;
};
