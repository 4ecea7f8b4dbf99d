export interface Problem {
  text: string;
  /** What to do about it. */
  advice?: string;
}

/** What the person has done on purpose needs no message. */
const OWN_DECISIONS = ['Method_Interrupted', 'Method_Cancel', 'Failure_PinCancelled'];

const PROBLEMS: Record<string, Problem> = {
  Failure_ActionCancelled: { text: 'You refused this on the device.' },
  Failure_PinInvalid: {
    text: 'That PIN was wrong.',
    advice: 'Try again, and click the places that your device shows then.',
  },
  Device_Disconnected: { text: 'The device was unplugged.' },
  Device_NotFound: { text: 'The device is not there any more.', advice: 'Plug it in and try again.' },
  Device_UsedElsewhere: {
    text: 'Another program has taken the device.',
    advice: 'Close that program and try again.',
  },
  Device_InvalidState: {
    text: 'This passphrase opens another wallet.',
    advice: 'Enter the one that you opened this wallet with, or close the wallet first.',
  },
  Transport_Missing: {
    text: 'The connection to the device was lost.',
    advice: 'Try again once it is back.',
  },
};

/** What the browser says when the program between the page and the device is gone. */
const NO_ANSWER = 'Failed to fetch';

const SERVER_LOST: Problem = {
  text: 'The chain server stopped answering.',
  advice: 'Try again once it is back.',
};

export const isServerLost = (code = '') => /^(Backend_|veskar\/(connect|websocket))/.test(code);

/** Says what happened and what to do, or nothing when the person knows. */
export const describeProblem = ({ code, error }: { code?: string; error: string }): Problem | undefined => {
  if (code && OWN_DECISIONS.includes(code)) return undefined;
  if (error === NO_ANSWER) return PROBLEMS.Transport_Missing;
  return (code && PROBLEMS[code]) || (isServerLost(code) ? SERVER_LOST : { text: error });
};
