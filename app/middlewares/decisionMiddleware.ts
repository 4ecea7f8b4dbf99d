import type { ModalState } from '../state/ModalState.ts';
import type { AppMiddleware } from './Middleware.ts';

const getQuestion = (modal: ModalState) =>
  modal.context === '@modal/context-user' && 'decision' in modal.payload ? modal.payload : undefined;

/** A dialog that goes away unanswered, in whatever way, is declined: nobody waits for it for ever. */
export const decisionMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    const question = getQuestion(getState().modal);
    const result = next(action);
    if (question && question.decision !== getQuestion(getState().modal)?.decision) {
      // A dialog may close itself first and answer right after.
      queueMicrotask(() => {
        if (question.type === 'qr-reader' || question.type === 'import-transaction')
          question.decision.resolve(undefined);
        else question.decision.resolve(false);
      });
    }
    return result;
  };
