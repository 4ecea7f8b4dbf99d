import { ERRORS, UI } from '../../../constants/index.ts';
import { UiMessage } from '../../../message/index.ts';
import type { AbstractMethod } from '../../AbstractMethod.ts';
import type { Discovery, DiscoveryAccount } from './Discovery.ts';
import { ensureRunning } from './ensureRunning.ts';

interface Options {
  /** What the backend is asked to tell of each account. */
  details?: string;
  defaultAccountType?: string;
}

/** Lets the user choose an account, from a list that grows while the accounts are being looked for. */
export const selectAccount = async (
  { device, createUiPromise, postMessage }: AbstractMethod,
  discovery: Discovery,
  { details, defaultAccountType }: Options = {},
): Promise<DiscoveryAccount> => {
  ensureRunning(discovery.commands);
  const { coinInfo } = discovery;
  const accountTypes = discovery.types.map(({ type }) => type);
  const post = (payload: object) => postMessage(UiMessage(UI.SELECT_ACCOUNT, { ...payload, coinInfo }));
  const choice = createUiPromise(UI.RECEIVE_ACCOUNT, device);

  if (discovery.completed) {
    post({ type: 'end', accountTypes, accounts: discovery.accounts });
  } else {
    discovery.on('progress', (accounts) => post({ type: 'progress', accounts }));
    discovery.on('complete', () => post({ type: 'end' }));
    discovery.start(details).catch(choice.reject);
    post({ type: 'start', accountTypes, ...(defaultAccountType !== undefined && { defaultAccountType }) });
  }

  try {
    const { payload: position } = await choice.promise;
    const account = discovery.accounts[position];
    if (!account) throw ERRORS.invalidParameter(`There is no account ${position}`);
    return account;
  } finally {
    discovery.removeAllListeners();
    discovery.stop();
    // The device does one thing at a time: let it finish.
    await discovery.reading?.catch(() => undefined);
  }
};
