/**
 * Sizes shared by P and Link, which look up classes by them.
 */
export type TextSize = 'normal' | 'small' | 'tiny';
