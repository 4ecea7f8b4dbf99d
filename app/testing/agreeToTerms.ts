/*
 * Watches the store and, whenever a terms dialog is open, says yes and closes it.
 */
import { onCancel } from '../actions/modal/modalActions.ts';
import type { TestStore } from './createTestStore.ts';

/** Accepts the terms of each offer that is taken. */
export const agreeToTerms = ({ subscribe, getState, dispatch }: TestStore) =>
  subscribe(() => {
    const { modal } = getState();
    if (modal.context !== '@modal/context-user' || !modal.payload.type.endsWith('-terms')) return;
    // The answer comes before the closing, so that cancelling can't count as a refusal.
    if ('decision' in modal.payload) modal.payload.decision.resolve(true as never);
    dispatch(onCancel());
  });
