import { expect, test } from 'vitest';
import schema from '../public/data/messages/messages.json' with { type: 'json' };
import { describeMessages } from './describeMessages.ts';

// `npx vitest run connect/device/messages.test.ts -u` writes the types anew after a change of the schema.
test('the message types are those of the schema', async () => {
  await expect(describeMessages(schema as never)).toMatchFileSnapshot('./messages.ts');
});
