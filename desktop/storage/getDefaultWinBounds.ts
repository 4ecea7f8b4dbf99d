export interface Size {
  width: number;
  height: number;
}

export const MINIMUM_SIZE: Size = { width: 770, height: 700 };
const MAXIMUM_SIZE: Size = { width: 1920, height: 1080 };

const fit = (display: number, minimum: number, maximum: number) =>
  Math.min(Math.max(Math.floor(display * 0.8), minimum), maximum);

/** Four fifths of the display, within what the pages are made for. */
export const getDefaultWinBounds = (display: Size): Size => ({
  width: fit(display.width, MINIMUM_SIZE.width, MAXIMUM_SIZE.width),
  height: fit(display.height, MINIMUM_SIZE.height, MAXIMUM_SIZE.height),
});
