import { readColor } from './readColor.ts';

/** The colour with its HSL lightness lowered by `amount`; a negative amount lightens. */
export const reduceLightness = (amount: number, color: string): string => {
  const { red, green, blue } = readColor(color);
  const [high, low] = [Math.max(red, green, blue) / 255, Math.min(red, green, blue) / 255];
  const lightness = (high + low) / 2;
  const reach = Math.min(lightness, 1 - lightness);
  const wanted = Math.min(1, Math.max(0, lightness - amount));
  // Hue and saturation stay when each channel keeps its place within the reach of its lightness.
  const scale = reach ? Math.min(wanted, 1 - wanted) / reach : 0;
  const hex = [red, green, blue].map((channel) =>
    Math.round((wanted + (channel / 255 - lightness) * scale) * 255)
      .toString(16)
      .padStart(2, '0'),
  );
  return `#${hex.join('')}`;
};
