export interface Color {
  red: number;
  green: number;
  blue: number;
  alpha: number;
}

/** Reads the two ways in which the palettes write colours: hex (three or six digits) and rgba. */
export const readColor = (text: string): Color => {
  const numbers = text.startsWith('#')
    ? (text.length === 4 ? text.replace(/[^#]/g, '$&$&') : text)
        .match(/[\da-f]{2}/gi)
        ?.map((hex) => Number.parseInt(hex, 16))
    : text.match(/[\d.]+/g)?.map(Number);
  const [red, green, blue, alpha = 1] = numbers ?? [];
  if (red === undefined || green === undefined || blue === undefined)
    throw new Error(`"${text}" is no colour in hex or rgba`);
  return { red, green, blue, alpha };
};
