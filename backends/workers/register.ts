import type { SubscribeRequest } from '../messages.ts';
import type { WorkerCommon } from './WorkerCommon.ts';

type Watching = Extract<SubscribeRequest, { type: 'accounts' | 'addresses' }>;

/**
 * Registers the accounts or addresses of a request; gives the function that forgets what was new. One that
 * the server refuses has to go again: it would be sent, and refused, with every later request.
 */
export const register = (common: WorkerCommon, request: Watching): (() => void) => {
  if (request.type === 'addresses') {
    const added = common.addAddresses(request.addresses);
    return () => common.removeAddresses(added);
  }
  const known = new Set(common.getAccounts().map(({ descriptor }) => descriptor));
  const added = common.addAccounts(request.accounts).filter(({ descriptor }) => !known.has(descriptor));
  return () => common.removeAccounts(added);
};
