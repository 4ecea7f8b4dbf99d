const PREFIX = 'veskar/';

const TEXTS: Record<string, string> = {
  worker_not_found: 'Worker not found',
  worker_invalid: 'Invalid worker object',
  worker_timeout: 'Worker timeout',
  worker_unknown_request: 'Unknown message type:',
  invalid_param: 'Invalid parameter:',
  websocket_not_initialized: 'WebSocket not initialized',
  websocket_no_url: 'Cannot connect because no server was specified',
  websocket_timeout: 'Websocket timeout',
};

/** The error of both sides of the worker channel. It keeps its code and text on the way across. */
export class CustomError extends Error {
  code?: string;

  /** A message that begins with "+" is added to the code's own text. */
  constructor(code?: string, message: string = '') {
    let text = message;
    let fullCode: string | undefined;
    if (typeof code === 'string') {
      const short = code.startsWith(PREFIX) ? code.slice(PREFIX.length) : code;
      fullCode = PREFIX + short;
      const own = Object.hasOwn(TEXTS, short) ? TEXTS[short]! : undefined;
      if (own && text === '') text = own;
      else if (own && typeof text === 'string' && text.startsWith('+')) text = `${own} ${text.slice(1)}`;
    }
    super(typeof text === 'string' && text !== '' ? text : 'Message not set');
    this.name = 'CustomError';
    if (fullCode) this.code = fullCode;
  }
}
