/*
 * Prints the enums of the message schema as frozen tables and compares the text with proto.ts, so
 * a change on one side alone fails.
 */
import { expect, test } from 'vitest';
import schema from '../public/data/messages/messages.json';

interface Definition {
  values?: Record<string, number>;
  nested?: Record<string, Definition>;
}

/**
 * Goes down into nested messages too; an enum's table comes before those nested under it.
 */
const renderTables = (nested: Record<string, Definition> = {}): string[] =>
  Object.entries(nested).flatMap(([name, { values, nested: inner }]) => [
    ...(values && name !== 'MessageType'
      ? [
          `export const Enum_${name} = Object.freeze({\n${Object.entries(values)
            .map(([key, value]) => `  ${key}: ${value},\n`)
            .join('')}});\n`,
        ]
      : []),
    ...renderTables(inner),
  ]);

// `npx vitest run connect/constants/proto.test.ts -u` writes the tables anew after a change of the schema.
test('the tables are the enums of the message schema', async () => {
  const tables = renderTables(schema.nested as Record<string, Definition>);
  // Runs before the snapshot, so even with `-u` a misread schema can't overwrite the tables.
  expect(tables).toHaveLength(37);
  await expect(`// Made from messages.json by proto.test.ts.\n\n${tables.join('\n')}`).toMatchFileSnapshot(
    './proto.ts',
  );
});
