/** The reference of a field that is to be filled in first. */
export const takeFocus = (field: HTMLInputElement | null) => field?.focus();
