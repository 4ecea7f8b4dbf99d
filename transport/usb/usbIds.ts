/** A device on the legacy HID interface, which a page can see but can't talk to. */
export const HID_VENDOR = 0x6b1d;

/** The ids under which devices show on the bus: for the browser's chooser, and for what is listed. */
export const USB_FILTERS = [
  { vendorId: HID_VENDOR, productId: 0x0001 },
  { vendorId: 0x1209, productId: 0x7e20 },
  { vendorId: 0x1209, productId: 0x7e21 },
];
