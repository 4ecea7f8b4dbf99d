/*
 * Tells the user that the entered PIN was wrong and that another try is on its way; there is
 * nothing to press, it only names the device by its label.
 */
import { P } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { AppDevice } from '../../state/AppDevice.ts';
import { ConfirmActionOnDevice } from './ConfirmActionOnDevice.tsx';

export const PinInvalid = ({ device }: { device: AppDevice }) => (
  <ConfirmActionOnDevice
    device={device}
    header={null}
    heading={<Translation id="TR_ENTERED_PIN_NOT_CORRECT" values={{ deviceLabel: device.label }} />}
    data-test="@modal/pin-invalid"
  >
    <P size="small">
      <Translation id="TR_RETRYING_DOT_DOT" />
    </P>
  </ConfirmActionOnDevice>
);
