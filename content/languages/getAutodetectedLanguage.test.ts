/*
 * Checks which language is picked from the browser's list, with a stubbed `navigator` and Spanish
 * as the fallback.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getAutodetectedLanguage } from './getAutodetectedLanguage.ts';

afterEach(() => vi.unstubAllGlobals());

// The order of the list decides, and only the part before the first hyphen counts: "zh-Hans-CN"
// becomes "zh". French is skipped as not complete, and "lol" is never picked.
test.each([
  { languages: ['cs-CZ', 'en-US'], expected: 'cs' },
  { languages: ['fr-FR', 'zh-Hans-CN', 'en'], expected: 'zh' },
  { languages: ['fr-FR', 'lol'], expected: 'es' },
  { languages: [], expected: 'es' },
])('$languages gives $expected', ({ languages, expected }) => {
  vi.stubGlobal('navigator', { languages });
  expect(getAutodetectedLanguage('es')).toBe(expected);
});
