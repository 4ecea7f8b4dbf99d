/** The values of trade forms by the form's type and the account's key. */
export type FormDraftsState = Record<string, unknown>;
