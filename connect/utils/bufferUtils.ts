/**
 * Copies before reversing, since `reverse` works in place and would change the caller's bytes.
 */
export const reverseBuffer = (bytes: Uint8Array): Uint8Array => new Uint8Array(bytes).reverse();
