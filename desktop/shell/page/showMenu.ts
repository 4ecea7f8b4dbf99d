/**
 * Lays a host element over the whole viewport and builds the menu as a list in its closed shadow
 * root. The arrow keys and the pointer move one shared `selected` index over the entries that can
 * be chosen. Choosing an entry first closes the menu, then passes its role as JSON to the global
 * function that `binding` names. The keyboard, blur and resize listeners sit on the window, so
 * `close` has to take them back along with the host.
 */
export interface MenuEntry {
  role: string;
  label: string;
  keys: string;
}

/** Draws a context menu over the page, out of reach of its styles, and reports the role that was chosen. */
export const showMenu = (
  entries: (MenuEntry | 'separator')[],
  x: number,
  y: number,
  binding: string,
): void => {
  const host = document.createElement('div');
  const root = host.attachShadow({ mode: 'closed' });
  // A sheet made this way needs no permission from the page's content policy.
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(`
    :host { all: initial; position: fixed; inset: 0; z-index: 2147483647; }
    ul { position: absolute; margin: 0; padding: 4px 0; min-width: 190px; list-style: none; cursor: default;
      font: 13px system-ui, sans-serif; background: Canvas; color: CanvasText; border: 1px solid #8886;
      border-radius: 6px; box-shadow: 0 4px 16px #0004; color-scheme: light dark; user-select: none; }
    li { display: flex; justify-content: space-between; gap: 24px; padding: 5px 14px; }
    li[aria-selected=true] { background: Highlight; color: HighlightText; }
    li[role=separator] { height: 1px; padding: 0; margin: 4px 0; background: #8886; }
    span + span { opacity: .6; }`);
  root.adoptedStyleSheets = [sheet];
  const list = document.createElement('ul');
  list.setAttribute('role', 'menu');
  // Holds only the entries that can be chosen, so the arrow keys pass over separators without a
  // check.
  const items: HTMLLIElement[] = [];
  // -1 means that nothing is selected yet; the first ArrowDown then lands on index 0.
  let selected = -1;

  const close = () => {
    host.remove();
    window.removeEventListener('keydown', onKey, true);
    window.removeEventListener('blur', close);
    window.removeEventListener('resize', close);
  };
  // Wraps at both ends: with three items, index 3 becomes 0 and index -1 becomes (-1 + 3) % 3 = 2.
  const select = (index: number) => {
    selected = (index + items.length) % items.length;
    items.forEach((item, at) => {
      item.setAttribute('aria-selected', `${at === selected}`);
    });
  };
  const choose = (item: HTMLLIElement | undefined) => {
    close();
    const call = (globalThis as unknown as Record<string, (text: string) => void>)[binding];
    // Enter without a selection looks up `items[-1]`, which is undefined: the menu closes and
    // nothing is reported.
    if (item) call?.(JSON.stringify({ type: 'role', role: item.dataset.role }));
  };
  // Listens in the capture phase and stops the event there, so the keys that steer the menu don't
  // also type into the focused field or scroll the page.
  const onKey = (event: KeyboardEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.key === 'ArrowDown') select(selected + 1);
    else if (event.key === 'ArrowUp') select(selected < 0 ? -1 : selected - 1);
    else if (event.key === 'Enter') choose(items[selected]);
    else if (event.key === 'Escape') close();
  };

  for (const entry of entries) {
    const item = document.createElement('li');
    list.append(item);
    if (entry === 'separator') {
      item.setAttribute('role', 'separator');
      continue;
    }
    item.setAttribute('role', 'menuitem');
    item.dataset.role = entry.role;
    const label = document.createElement('span');
    const keys = document.createElement('span');
    label.textContent = entry.label;
    keys.textContent = entry.keys;
    item.append(label, keys);
    // `push` returns the new length, so one less is this item's own index. It may be lower than
    // the place in `entries`, since separators aren't counted.
    const index = items.push(item) - 1;
    item.addEventListener('mouseenter', () => select(index));
    item.addEventListener('mouseup', () => choose(item));
  }
  // The field keeps the focus, because the chosen command works on it.
  host.addEventListener('mousedown', (event) => {
    event.preventDefault();
    if (event.composedPath()[0] === host) close();
  });
  host.addEventListener('contextmenu', (event) => {
    event.preventDefault();
    event.stopPropagation();
  });
  root.append(list);
  document.documentElement.append(host);
  // The list has a measurable size only once it is in the document, so it is placed after the
  // append. At x = 1250 in a viewport 1280 wide, a list of 200 moves back to 1080; the outer
  // `Math.max` keeps its start visible when the viewport is narrower than the list.
  list.style.left = `${Math.max(0, Math.min(x, innerWidth - list.offsetWidth))}px`;
  list.style.top = `${Math.max(0, Math.min(y, innerHeight - list.offsetHeight))}px`;
  window.addEventListener('keydown', onKey, true);
  window.addEventListener('blur', close);
  window.addEventListener('resize', close);
};
