/** Where the layout changes, in pixels. The kit's styles change at the same widths. */
export const SCREEN_WIDTHS = { UNAVAILABLE: 260, SM: 576, MD: 768, LG: 992, XL: 1200 };
