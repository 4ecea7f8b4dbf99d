import { ConfirmOnDevice } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ComponentProps } from 'react';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getModelNumber } from '../../utils/device/deviceTraits.ts';

interface Props extends Partial<ComponentProps<typeof ConfirmOnDevice>> {
  device?: Pick<AppDevice, 'features'>;
}

/** The kit's pill with its usual title and the picture of this device, for a dialog's `header`. */
export const ConfirmOnDevicePill = ({ device, ...rest }: Props) => (
  <ConfirmOnDevice
    title={<Translation id="TR_CONFIRM_ON_BRENIK" />}
    brenikModel={getModelNumber(device)}
    animated
    {...rest}
  />
);
