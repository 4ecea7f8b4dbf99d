import type { FeedbackReport } from '../../state/FeedbackReport.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** Tells the outcome in a toast, and resolves with whether the report has arrived. */
export const sendFeedback =
  (report: FeedbackReport): Thunk<Promise<boolean>> =>
  async (dispatch, _getState, { deliverFeedback }) => {
    try {
      await deliverFeedback(report);
    } catch (error) {
      console.error('failed to send user feedback', error);
      dispatch(addToast({ type: 'user-feedback-send-error' }));
      return false;
    }
    dispatch(addToast({ type: 'user-feedback-send-success' }));
    return true;
  };
