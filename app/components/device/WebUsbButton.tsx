import { Button, type ButtonProps } from '@orvel/components';
import { USB_FILTERS } from '@orvel/connect';
import { Translation } from '@orvel/content';

interface UsbNavigator {
  usb?: { requestDevice(options: { filters: object[] }): Promise<unknown> };
}

/** Lets the user grant the page access to a device. One that is chosen arrives as any other does. */
export const WebUsbButton = (props: ButtonProps) => (
  <Button
    icon="PLUS"
    {...props}
    onClick={(event) => {
      event.stopPropagation();
      // Closing the chooser rejects.
      (navigator as UsbNavigator).usb?.requestDevice({ filters: USB_FILTERS }).catch(() => {});
    }}
  >
    <Translation id="TR_CHECK_FOR_DEVICES" />
  </Button>
);
