/**
 * Divides a size, its sign dropped, by 1024 until it fits or units run out.
 */
const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

export const formatBytes = (count: number): string => {
  let value = Math.abs(count);
  let unit = 0;
  while (value >= 1024 && unit < UNITS.length - 1) {
    value /= 1024;
    unit += 1;
  }
  return `${value.toFixed(1)} ${UNITS[unit]}`;
};
