/** True, or why it failed. The copy command needs no permission, unlike the clipboard API. */
export const copyToClipboard = (text: string, container?: Element | null): true | string => {
  const focused = document.activeElement;
  const field = document.createElement('textarea');
  field.value = text;
  field.readOnly = true;
  Object.assign(field.style, { position: 'absolute', left: '-9999px' });
  try {
    (container ?? document.body).append(field);
    field.select();
    return document.execCommand('copy') || 'Copy command unsuccessful';
  } catch (error) {
    return error instanceof Error ? error.message : String(error);
  } finally {
    field.remove();
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
};
