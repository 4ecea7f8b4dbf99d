import { spawn } from 'node:child_process';
import type { Network } from './Network.ts';

export interface MessageBox {
  message: string;
  /** The labels; the first one is the answer of a box that is closed. */
  buttons: string[];
}

const ORIGIN = 'http://message-box.localhost';
const HTML = { 'Content-Type': 'text/html; charset=UTF-8' };

const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

const STYLE = `
  :root { color-scheme: light dark; font: 14px/1.5 system-ui, sans-serif; }
  html { scrollbar-width: none; }
  body { margin: 0; padding: 24px; width: 432px; }
  p { margin: 0 0 24px; max-height: 420px; overflow-y: auto; white-space: pre-wrap; overflow-wrap: anywhere; }
  div { display: flex; justify-content: flex-end; gap: 8px; }
  button { font: inherit; padding: 6px 18px; }`;

const runBox = () => {
  const buttons = [...document.querySelectorAll('button')];
  const answer = (text: string) => fetch(`${location.pathname}/${text}`, { method: 'POST' });
  const height = Math.min(document.body.offsetHeight, screen.availHeight - 100);
  const fit = () => {
    if (innerWidth === document.body.offsetWidth && innerHeight === height) return;
    resizeBy(document.body.offsetWidth - innerWidth, height - innerHeight);
    moveTo((screen.availWidth - outerWidth) / 2, (screen.availHeight - outerHeight) / 3);
  };
  // The window manager may have other plans for a new window, so it is fitted again when they are carried out.
  let tries = 3;
  window.onresize = () => {
    if (tries-- > 0) fit();
  };
  fit();
  buttons.forEach((button, index) => {
    button.onclick = () => answer(`${index}`);
  });
  buttons[0]?.focus();
  window.onkeydown = (event) => {
    const step = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }[event.key];
    const at = buttons.indexOf(document.activeElement as HTMLButtonElement);
    if (event.key === 'Escape') void answer('');
    else if (step) buttons[(at + step + buttons.length) % buttons.length]?.focus();
    else if (event.key === 'Tab' || event.key === 'Enter' || event.key === ' ') return;
    event.preventDefault();
  };
  window.oncontextmenu = () => false;
};

const renderBox = ({ message, buttons }: MessageBox) => `<!doctype html>
<title>${escapeHtml(message.split('\n')[0] ?? '')}</title>
<style>${STYLE}</style>
<p>${escapeHtml(message)}</p>
<div>${buttons.map((label) => `<button>${escapeHtml(label)}</button>`).join('')}</div>
<script>(${runBox})()</script>`;

/** The index that a program printed; without a valid one the box counts as closed. */
const parseAnswer = (text: string, { buttons }: MessageBox) =>
  /^\d+$/.test(text.trim()) && Number(text) < buttons.length ? Number(text) : 0;

const askProgram = (program: string, box: MessageBox) =>
  new Promise<number>((resolve) => {
    const child = spawn(program, [box.message, ...box.buttons], { stdio: ['ignore', 'pipe', 'ignore'] });
    let output = '';
    child.stdout.setEncoding('utf8').on('data', (text) => {
      output += text;
    });
    child.on('error', () => resolve(0));
    child.on('close', () => resolve(parseAnswer(output, box)));
  });

/** Opens a window for an address, unless it turns out to be open. */
type OpenWindow = (url: string, isOpen: () => boolean) => void;

interface OpenBox extends MessageBox {
  target?: string;
  resolve: (answer: number) => void;
}

/**
 * Message boxes in windows of their own, so that they show while the page hangs. Their pages are known by a secret
 * path, which keeps the application's page from answering in the user's place.
 */
export class MessageBoxes {
  readonly #open = new Map<string, OpenBox>();
  readonly #openWindow: OpenWindow;
  readonly #closeWindow: (target: string) => void;

  constructor(network: Network, openWindow: OpenWindow, closeWindow: (target: string) => void) {
    this.#openWindow = openWindow;
    this.#closeWindow = closeWindow;
    network.serveOwn(ORIGIN, ({ url }) => {
      const [, id = '', answer] = url.pathname.split('/');
      const box = this.#open.get(id);
      if (!box) return { status: 404, headers: {}, body: Buffer.alloc(0) };
      if (answer === undefined) return { status: 200, headers: HTML, body: Buffer.from(renderBox(box)) };
      this.#close(id, parseAnswer(answer, box));
      return { status: 204, headers: {}, body: Buffer.alloc(0) };
    });
  }

  /** Shows a box and gives the index of the button that was pressed. */
  show(box: MessageBox): Promise<number> {
    const program = process.env.ORVEL_MESSAGE_BOX;
    if (program) return askProgram(program, box);
    return new Promise((resolve) => {
      const id = crypto.randomUUID();
      const open: OpenBox = { ...box, resolve };
      this.#open.set(id, open);
      this.#openWindow(`${ORIGIN}/${id}`, () => open.target !== undefined || !this.#open.has(id));
    });
  }

  /** Takes a new window as the box that asked for it; false when none did. */
  adopt(target: string, url: string): boolean {
    const box = url.startsWith(ORIGIN) ? this.#open.get(url.slice(ORIGIN.length + 1)) : undefined;
    if (!box || box.target) return false;
    box.target = target;
    return true;
  }

  /** A box whose window is gone was closed. */
  windowClosed(target: string): void {
    for (const [id, box] of this.#open) if (box.target === target) this.#close(id, 0);
  }

  #close(id: string, answer: number): void {
    const box = this.#open.get(id);
    this.#open.delete(id);
    if (box?.target) this.#closeWindow(box.target);
    box?.resolve(answer);
  }
}
