/**
 * Builds the key under which a form's draft is kept, from a known prefix and an account key.
 */
export const COINMARKET_FORM_PREFIXES = ['coinmarket-buy', 'coinmarket-sell', 'coinmarket-exchange'] as const;
export type FormDraftPrefix = (typeof COINMARKET_FORM_PREFIXES)[number];

export const getFormDraftKey = (prefix: FormDraftPrefix, accountKey: string): string =>
  `${prefix}/${accountKey}`;
