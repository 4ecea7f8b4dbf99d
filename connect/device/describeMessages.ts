/**
 * Turns a schema of messages into the text of a TypeScript module with one Messages interface.
 * describeMessages walks the root's nested definitions in order and hands those with fields to
 * describe, which returns lines per field and calls itself for types that live only inside a
 * message. lookUp resolves type names through the enclosing scopes, and SCALARS serves the names
 * that no scope knows. The snapshot test compares the result with messages.ts.
 */
interface Definition {
  fields?: Record<string, { type: string; rule?: 'required' | 'repeated' }>;
  values?: Record<string, number>;
  nested?: Record<string, Definition>;
}

const SCALARS: Record<string, string> = {
  bool: 'boolean',
  bytes: 'string',
  string: 'string',
  sint32: 'number',
  uint32: 'number',
  sint64: 'number | string',
  uint64: 'number | string',
};

/** The schema's messages as TypeScript interfaces: what a decoded message holds. */
export const describeMessages = (schema: Definition): string => {
  const lines = [
    '// biome-ignore-all format: written by describeMessages, one line per field',
    "/** The fields of the protocol's messages by message name, as they are decoded. */",
    'export interface Messages {',
  ];

  // Searches from the innermost scope outwards, so a nested type hides one of the same name
  // further out.
  const lookUp = (type: string, scopes: Definition[]) =>
    scopes.findLast(({ nested }) => nested?.[type])?.nested?.[type];

  const describe = (definition: Definition, scopes: Definition[], indent: string): string[] => {
    const inner = [...scopes, definition];
    return Object.entries(definition.fields ?? {}).flatMap(([field, { type, rule }]) => {
      const name = rule ? field : `${field}?`;
      const target = lookUp(type, inner);
      const many = rule === 'repeated';
      if (target?.fields) {
        // Types that the root knows are referred to by name; this also lets CardanoNativeScript
        // contain itself without endless recursion.
        if (lookUp(type, [schema]) === target) {
          return `${indent}${name}: Messages['${type}']${many ? '[]' : ''};`;
        }
        const fields = describe(target, inner, `${indent}  `);
        if (!fields.length) return `${indent}${name}: Record<string, never>;`;
        return [`${indent}${name}: {`, ...fields, `${indent}}${many ? '[]' : ''};`];
      }
      if (target) {
        if (many) return `${indent}${name}: number[];`;
        const names = Object.keys(target.values ?? {})
          .map((value) => `'${value}'`)
          .join(' | ');
        return `${indent}${name}: ${names};`;
      }
      const scalar = SCALARS[type];
      if (many) return `${indent}${name}: ${scalar?.includes('|') ? `(${scalar})` : scalar}[];`;
      // An optional scalar keeps its key and may be null, unlike optional enums and messages,
      // whose key gets a question mark.
      return `${indent}${field}: ${scalar}${rule ? '' : ' | null'};`;
    });
  };

  for (const [name, definition] of Object.entries(schema.nested ?? {})) {
    if (!definition.fields) continue;
    const fields = describe(definition, [schema], '    ');
    lines.push(
      ...(fields.length ? [`  ${name}: {`, ...fields, '  };'] : [`  ${name}: Record<string, never>;`]),
    );
  }
  return [...lines, '}', ''].join('\n');
};
