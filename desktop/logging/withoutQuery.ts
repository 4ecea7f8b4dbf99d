/** An address as the log may have it: queries and fragments carry tokens, amounts and addresses. */
export const withoutQuery = (address: string): string => address.replace(/[?#].*$/s, '');
