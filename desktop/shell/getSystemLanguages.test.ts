import { expect, test } from 'vitest';
import { getSystemLanguages } from './getSystemLanguages.ts';

test.each([
  [{}, 'en-US,en'],
  [{ LANG: 'C.UTF-8' }, 'en-US,en'],
  [{ LANG: 'cs_CZ.UTF-8', LC_ALL: '' }, 'cs-CZ,en-US,en'],
  [{ LANG: 'cs_CZ.UTF-8', LC_MESSAGES: 'es_ES@euro' }, 'es-ES,en-US,en'],
  [{ LANG: 'zh_CN.UTF-8', LANGUAGE: 'sk:zh_CN' }, 'sk,zh-CN,en-US,en'],
])('%o gives %s', (env, languages) => {
  expect(getSystemLanguages(env).join()).toBe(languages);
});
