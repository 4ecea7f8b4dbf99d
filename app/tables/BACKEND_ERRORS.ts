// What the errors of a call to a coin's backend say, by their codes.

/** The server has answered, and said no. The second is the ledger's own verdict. */
export const REFUSED: unknown[] = ['veskar/websocket_error_message', 'veskar/unknown'];
/** The server has turned a payment down, and tries again later all the same. */
export const KEPT = 'veskar/transaction_kept';
export const SILENT = 'veskar/websocket_timeout';
/** The question met the backend that was just ending with a lost line. The next one is new. */
export const ENDED: unknown[] = ['veskar/worker_runtime', 'Backend_Disconnected'];
/** No server has heard of it. */
export const UNREACHED =
  /^(Method_(Invalid|Unknown)|Init_|Backend_|veskar\/(connect|websocket_not_initialized)$)/;

/** In a refusal's words: the server has too much to do. A contract may say the same for reasons of its own. */
export const BUSY = /^(?!.*revert).*(too many (requests|calls|connections)|rate.?limit|busy|overloaded)/is;
/** In a refusal's words: it knows nothing of what it was asked for. */
export const MISSING = /not ?found|no such/i;
