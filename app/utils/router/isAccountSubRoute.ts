/** Pages that an account's bar heads with a close button in place of its menu. */
export const isAccountSubRoute = (name: string): boolean =>
  !name.startsWith('settings') && !['wallet-index', 'wallet-details', 'wallet-tokens'].includes(name);
