/*
 * Drives the send actions of a started wallet as a user would. A test opens an account first,
 * since the other steps work on the selected one, then fills a form, composes it, and signs one of
 * the resulting payments. Signing stops at the review, where the test gets the transaction and the
 * decision to resolve. A fee bump takes the same path, with a form made from the old transaction.
 */
import { changeAccountVisibility } from '../actions/account/accountActions.ts';
import { refreshAccount } from '../actions/account/refreshAccount.ts';
import { goto } from '../actions/router/goto.ts';
import { composeAction } from '../actions/send/composeAction.ts';
import { signAction } from '../actions/send/signAction.ts';
import type { FormFeeLevel } from '../state/wallet/FeesState.ts';
import type { FinalTx, SendFormValues, SendOutput } from '../state/wallet/SendState.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import type { NetworkSymbol } from '../tables/NETWORKS.ts';
import { getFormFeeInfo, rbfFeeInfo } from '../utils/send/feeLevels.ts';
import { getRbfForm } from '../utils/send/getRbfForm.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../utils/send/SEND_FORM_DEFAULTS.ts';
import type { StartedWallet } from './startWallet.ts';

/**
 * Without a token the field is null, not undefined.
 */
export const payTo = (address: string, amount = '', token?: string | null): SendOutput => ({
  ...EMPTY_PAYMENT_OUTPUT,
  address,
  amount,
  token: token ?? null,
});

/**
 * The extra fields come last and replace whole values: passing options drops both defaults,
 * bitcoinRBF and broadcast, unless they are repeated.
 */
export const fillForm = (outputs: SendOutput[], more?: Partial<SendFormValues>): SendFormValues => ({
  ...SEND_FORM_DEFAULTS,
  options: ['bitcoinRBF', 'broadcast'],
  outputs,
  ...more,
});

/** Somebody who pays from the first account of a coin, as the forms do. */
export const createPayer = (w: StartedWallet) => {
  const selected = () => {
    const { selectedAccount } = w.getState().wallet;
    if (selectedAccount.status !== 'loaded') throw new Error('No account is open');
    return selectedAccount;
  };
  // Looked up by key at every call, so that a test sees the account as the list has it now, after
  // a refresh too.
  const current = () => w.getState().wallet.accounts.find(({ key }) => key === selected().account.key)!;

  /** Waits for the review of what is being signed. There is none when that has ended before. */
  const review = async <Result>(work: Promise<Result>) => {
    // Work that fails early never opens a review. Without this flag the wait below would have
    // nothing to end it.
    let isDone = false;
    const done = work.finally(() => {
      isDone = true;
    });
    const asked = await w.until(({ modal }) => {
      // Undefined means keep waiting, so the end of the work needs a value of its own.
      if (isDone) return 'nothing';
      return modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction'
        ? modal.payload
        : undefined;
    });
    if (asked === 'nothing') return undefined;
    const { signedTx, precomposedTx } = w.getState().wallet.send;
    // The promise travels inside an object on purpose. Returned by itself, an async function would
    // wait for it, and the caller would get the decision only after the work that depends on it.
    return { hex: signedTx!.tx, reviewed: precomposedTx!, decision: asked.decision, done };
  };

  return {
    current,
    history: () => w.getState().wallet.transactions.transactions[current().key] ?? [],
    open: async (symbol: NetworkSymbol) => {
      w.dispatch(changeAccountVisibility(w.account(symbol)));
      await w.dispatch(goto('wallet-index', { symbol, accountIndex: 0, accountType: 'normal' }));
      // The route alone isn't enough: the account opened before may still be the selected one, so
      // its symbol is compared as well.
      await w.until(
        ({ wallet }) =>
          wallet.selectedAccount.status === 'loaded' && wallet.selectedAccount.account.symbol === symbol,
      );
    },
    refresh: () => w.dispatch(refreshAccount(current())),
    compose: (values: SendFormValues) => {
      const account = current();
      const { network } = selected();
      const feeInfo = getFormFeeInfo(network, w.getState().wallet.fees[account.symbol]!);
      return w.dispatch(composeAction(values, { account, network, feeInfo }));
    },
    /** A fee bump's form and its payment at one of the levels, or at a rate. */
    composeBump: async (
      old: WalletTransaction,
      level: FormFeeLevel['label'] | number,
      { finalize = false, ...more }: Partial<SendFormValues> & { finalize?: boolean } = {},
    ) => {
      const { fees, transactions } = w.getState().wallet;
      // Only a transaction that can be replaced has these; others can't be passed here.
      const rbfParams = old.rbfParams!;
      const { account, formValues } = getRbfForm(
        { ...old, rbfParams },
        current(),
        transactions.transactions,
        finalize,
      );
      const feeInfo = rbfFeeInfo(selected().network, fees[account.symbol]!, rbfParams);
      // A number is a rate: 12 gives "custom" with a feePerUnit of "12". A label such as "normal"
      // picks that level.
      const selectedFee = typeof level === 'number' ? 'custom' : level;
      const values = { ...formValues, selectedFee, feePerUnit: String(level), ...more };
      const levels = await w.dispatch(
        composeAction(values, { account, network: selected().network, feeInfo }),
      );
      // The payment is undefined when composing gave no levels.
      return { values, tx: levels?.[selectedFee] };
    },
    sign: async (values: SendFormValues, tx: FinalTx) => {
      // A device that is away or busy would spoil the signing, so it waits until there is a
      // connected one and no lock.
      await w.until(({ orvel }) => orvel.device?.connected && !orvel.locks.length);
      return review(w.dispatch(signAction(values, tx)));
    },
    review,
  };
};

export type Payer = ReturnType<typeof createPayer>;
