import { EventEmitter } from 'eventemitter3';

interface SocketEvents {
  open: () => void;
  close: () => void;
  error: (error: { message?: string }) => void;
  message: (data: string) => void;
}

export const OPEN = 1;

/** A websocket whose listeners can be dropped, so that one that was given up stays silent. */
export class WebSocketEmitter extends EventEmitter<SocketEvents> {
  readonly #socket: WebSocket;

  constructor(url: string) {
    super();
    this.#socket = new WebSocket(url);
    this.#socket.onopen = () => this.emit('open');
    this.#socket.onclose = () => this.emit('close');
    this.#socket.onerror = (event) => this.emit('error', event as { message?: string });
    this.#socket.onmessage = ({ data }) => this.emit('message', data);
  }

  get readyState(): number {
    return this.#socket.readyState;
  }

  send(data: string): void {
    this.#socket.send(data);
  }

  /** Also ends an attempt that is still connecting: it would stay open with nobody listening. */
  close(): void {
    this.#socket.close();
  }
}
