/*
 * Shows the picture that goes with confirming on a device, chosen by whether its features tell of
 * major version one. Callers can override the size.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import { isMajorVersionOne } from '../../utils/device/deviceTraits.ts';
import { Image, type ImageProps } from '../common/Image.tsx';

export const DeviceConfirmImage = ({
  device,
  ...rest
}: Omit<ImageProps, 'image'> & { device: Pick<AppDevice, 'features'> }) => (
  <Image
    image={isMajorVersionOne(device.features) ? 'ONE_DEVICE_CONFIRM' : 'CONFRIM_ON_DEVICE_2'}
    width={240}
    height={180}
    {...rest}
  />
);
