/*
 * Shows the picture of a device by its model number.
 */
import type { ComponentProps } from 'react';

interface Props extends Omit<ComponentProps<'img'>, 'height'> {
  brenikModel?: number;
  height?: number | string;
  hires?: boolean;
}

/** The pictures are vectors: one file is sharp at every size. */
const DEVICES: Record<number, { alt: string; url: string }> = {
  1: { alt: 'brenik K1', url: new URL('./assets/device-image-k1.svg', import.meta.url).href },
  2: { alt: 'brenik K2', url: new URL('./assets/device-image-k2.svg', import.meta.url).href },
};

/**
 * No model, 0 or a number without an entry, such as 3, renders nothing. The caller's attributes
 * are spread first, so they can't replace the address, the alternative text or the height.
 */
export const DeviceImage = ({ brenikModel, height = '100%', hires, ...rest }: Props) => {
  const device = brenikModel && DEVICES[brenikModel];
  if (!device) return null;
  return (
    <img
      {...rest}
      src={device.url}
      srcSet={hires ? `${device.url} 1x, ${device.url} 2x` : undefined}
      alt={device.alt}
      height={height}
    />
  );
};
