/** What a faulty server, a lying one or a stranger may put in the place of a field. */
const JUNK: unknown[] = [
  undefined,
  null,
  true,
  -1,
  0.5,
  1e18,
  1_700_000_000_000,
  '',
  'text',
  '-7',
  '9'.repeat(5000),
  'W'.repeat(5000),
  'half \ud83d of a letter',
  'turned \u202e and \u0000 broken',
  [],
  ['text'],
  {},
];

const isNode = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** The answer with each of its fields, at every depth, replaced by each kind of junk; one at a time. */
export function* spoil<Answer>(answer: Answer): Generator<[name: string, answer: Answer]> {
  if (!isNode(answer)) return;
  for (const [field, value] of Object.entries(answer)) {
    const put = (other: unknown): Answer =>
      (Array.isArray(answer) ? answer.with(Number(field), other) : { ...answer, [field]: other }) as Answer;
    for (const junk of JUNK) yield [`${field}: ${JSON.stringify(junk)?.slice(0, 30)}`, put(junk)];
    for (const [name, part] of spoil(value)) yield [`${field}.${name}`, put(part)];
  }
}
