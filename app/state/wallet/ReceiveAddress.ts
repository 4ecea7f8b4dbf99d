export interface ReceiveAddress {
  path: string;
  address: string;
  /** The user has compared it with the device. */
  isVerified: boolean;
}
