/** Runs in the page's own world: a new window is never made inside the application, its address is handed out. */
export const replaceOpen = (): void => {
  const open = window.open.bind(window);
  window.open = (address = '', target = '_blank', features = '') => {
    if (['_self', '_top', '_parent'].includes(target)) return open(address, target, features);
    const { href } = new URL(address, document.baseURI);
    document.dispatchEvent(new CustomEvent('orvel-open', { detail: href }));
    return null;
  };
};
