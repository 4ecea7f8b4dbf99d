import { Button, type ButtonProps } from '@orvel/components';
import { Translation } from '@orvel/content';

interface UsbNavigator {
  usb?: { requestDevice(options: { filters: object[] }): Promise<unknown> };
}

/** The device's two identities: with its firmware running, and in its bootloader. */
const FILTERS = [15473, 15472].map((productId) => ({ vendorId: 27978, productId }));

/** Lets the user grant the page access to a device. One that is chosen arrives as any other does. */
export const WebUsbButton = (props: ButtonProps) => (
  <Button
    icon="PLUS"
    {...props}
    onClick={(event) => {
      event.stopPropagation();
      // Closing the chooser rejects.
      (navigator as UsbNavigator).usb?.requestDevice({ filters: FILTERS }).catch(() => {});
    }}
  >
    <Translation id="TR_CHECK_FOR_DEVICES" />
  </Button>
);
