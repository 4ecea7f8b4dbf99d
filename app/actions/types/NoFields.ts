/** An action whose type says everything. */
export type NoFields = Record<never, never>;
