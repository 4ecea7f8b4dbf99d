/** What the guard tells the main process. */
export type GuardMessage =
  | { type: 'message'; channel: string; values: unknown[] }
  | { type: 'request'; id: number; channel: string; values: unknown[] }
  | { type: 'open'; url: string }
  | { type: 'key'; key: string }
  | { type: 'role'; role: string }
  | { type: 'focus' | 'blur' }
  | { type: 'context-menu'; isEditable: boolean; hasSelection: boolean; x: number; y: number };

export interface GuardOptions {
  binding: string;
  origin: string;
  title: string;
  /** Keys that stay with the browser; its others open windows that don't belong to an application. */
  browserKeys: readonly string[];
  /** Channels that the page may use. */
  channels: readonly string[];
}

/**
 * Runs in a world of its own, in every frame and before the page's scripts: it carries the page's messages and
 * keeps the browser's own windows, keys, menu and title away from it.
 */
export const guardPage = ({ binding, origin, title, browserKeys, channels }: GuardOptions): void => {
  const call = (globalThis as unknown as Record<string, (text: string) => void>)[binding];
  const tell = (message: GuardMessage) => call?.(JSON.stringify(message));

  // Last in line, so that the page can keep a key or a click for itself.
  window.addEventListener('keydown', (event) => {
    const { ctrlKey, altKey, metaKey, shiftKey } = event;
    if (event.getModifierState('AltGraph')) return;
    // A letter of another alphabet counts as the Latin one on its key, as it does for the browser.
    const latin = String.fromCharCode(event.keyCode);
    const key = /^[^\0-\x7f]$/.test(event.key) && /^[A-Z\d]$/.test(latin) ? latin : event.key;
    const name = `${ctrlKey ? 'Ctrl+' : ''}${altKey ? 'Alt+' : ''}${metaKey ? 'Meta+' : ''}${shiftKey ? 'Shift+' : ''}${key.length === 1 ? key.toUpperCase() : key}`;
    const isCommand =
      ctrlKey ||
      altKey ||
      metaKey ||
      /^F\d+$/.test(key) ||
      key.startsWith('Browser') ||
      name === 'Shift+Escape';
    const isEditing = /^(Ctrl\+)?((Shift\+)?(Arrow.*|Home|End|Backspace|Insert|Enter| )|Delete)$/.test(name);
    if (!isCommand || isEditing || browserKeys.includes(name)) return;
    event.preventDefault();
    tell({ type: 'key', key: name });
  });

  const onClick = (event: MouseEvent) => {
    if (event.defaultPrevented || event.button === 2) return;
    const link = event
      .composedPath()
      .find((node): node is HTMLAnchorElement => node instanceof HTMLAnchorElement && node.href !== '');
    if (!link || link.hasAttribute('download')) return;
    const opensWindow =
      event.button === 1 ||
      event.ctrlKey ||
      event.metaKey ||
      event.shiftKey ||
      !['', '_self', '_top', '_parent'].includes(link.target);
    if (!opensWindow) return;
    event.preventDefault();
    tell({ type: 'open', url: link.href });
  };
  window.addEventListener('click', onClick);
  window.addEventListener('auxclick', onClick);
  document.addEventListener('orvel-open', (event) =>
    tell({ type: 'open', url: `${(event as CustomEvent).detail}` }),
  );

  // A file dropped beside a drop zone would take the page's place.
  for (const type of ['dragover', 'drop']) window.addEventListener(type, (event) => event.preventDefault());

  window.addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    const [target] = event.composedPath();
    const field = target instanceof Element ? target.closest('input, textarea, [contenteditable]') : null;
    const isEditable =
      (field instanceof HTMLElement && field.isContentEditable) ||
      (field instanceof HTMLTextAreaElement && !field.readOnly && !field.disabled) ||
      (field instanceof HTMLInputElement &&
        !field.readOnly &&
        !field.disabled &&
        !/^(button|checkbox|color|file|image|radio|range|reset|submit)$/.test(field.type));
    tell({
      type: 'context-menu',
      isEditable,
      hasSelection: Boolean(getSelection()?.toString().trim()),
      x: event.clientX,
      y: event.clientY,
    });
  });

  if (window !== window.top) return;
  window.addEventListener('focus', () => tell({ type: 'focus' }));
  window.addEventListener('blur', () => tell({ type: 'blur' }));

  const keepTitle = () => {
    if (document.head && document.title !== title) document.title = title;
  };
  const observer = new MutationObserver(() => {
    if (!document.head) return;
    keepTitle();
    observer.disconnect();
    observer.observe(document.head, { childList: true, subtree: true, characterData: true });
  });
  observer.observe(document, { childList: true, subtree: true });

  if (location.origin !== origin) return;
  document.addEventListener('orvel-request', (event) => {
    const { type, id, channel, values } = JSON.parse(`${(event as CustomEvent).detail}`);
    if (!['message', 'request'].includes(type) || !channels.includes(channel) || !Array.isArray(values))
      return;
    tell({ type, id, channel, values });
  });
};
