/*
 * Shared base of the calls that subscribe to accounts or unsubscribe from them. It allows an
 * absent or empty account list, and a subclass adds only run.
 */
import type { SubscriptionAccount } from '@orvel/backends';
import type { CallMessage } from '../../../message/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

export interface AccountsParams extends CoinParams {
  accounts?: SubscriptionAccount[];
}

export abstract class AccountsMethod extends BackendMethod<AccountsParams, { subscribed: boolean }> {
  constructor(message: CallMessage<AccountsParams>) {
    super(message, [{ name: 'accounts', type: 'array', allowEmpty: true }, COIN]);
  }

  /**
   * Called from the base constructor, after the rules have passed and before a coin is looked up.
   */
  protected override checkParams(): void {
    for (const account of this.params.accounts ?? []) {
      validateParams(account, [{ name: 'descriptor', type: 'string', obligatory: true }]);
    }
  }
}
