export const WRONG_ADDRESS = 'Invalid Regtest output address format';
const CONNECTION_LOST = 'The connection to the device was lost. Try again once it is back.';

/** What the person has done on purpose needs no message. */
const OWN_DECISIONS = ['Method_Interrupted', 'Method_Cancel', 'Failure_PinCancelled'];

/** By an error's code, or by its text where it has none. */
const PROBLEMS: Record<string, string> = {
  Failure_ActionCancelled: 'You refused this on the device.',
  Failure_PinInvalid: 'That PIN was wrong. Try again, and click the places that your device shows then.',
  Device_Disconnected: 'The device was unplugged.',
  Device_UsedElsewhere: 'Another program has taken the device. Close that program and try again.',
  Device_InvalidState: 'This passphrase or device opens another wallet. Try again, or close this wallet.',
  Transport_Missing: CONNECTION_LOST,
  'Failed to fetch': CONNECTION_LOST,
  'NOT-ENOUGH-FUNDS': 'This account doesn’t hold enough for the amount and its fee.',
  [WRONG_ADDRESS]: 'This is no Regtest address. Most of them begin with “bcrt1”.',
};

/** Says what happened and what to do, or nothing when the person knows. */
export const describeProblem = ({ code = '', message }: Error & { code?: string }, isPayment: boolean) => {
  if (OWN_DECISIONS.includes(code)) return undefined;
  if (/^(Backend_|veskar\/(connect|websocket))/.test(code))
    return isPayment
      ? 'The chain server didn’t confirm the payment. It may have arrived: look at the transactions before you pay again.'
      : 'The chain server stopped answering. Try again once it is back.';
  const text = PROBLEMS[code] ?? PROBLEMS[message] ?? message;
  return isPayment ? `Nothing was sent. ${text}` : text;
};
