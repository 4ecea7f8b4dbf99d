/*
 * Starts the whole app under a chosen system language and checks its texts, formats, loaded
 * catalogues, request headers and fonts, before and after another language is picked. The test
 * assigns the shared app variable, which the helpers and the cleanup use, so startApp must come
 * first.
 */
import { afterEach, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(async () => {
  await app.stop();
  // A test whose own steps passed still fails here if the app recorded errors.
  expect(app.errors).toEqual([]);
});

/** The languages whose texts are among these files. The date library's words come under the same names. */
const findCatalogues = (urls: string[]) =>
  app.page.evaluate(async (urls) => {
    // This callback runs in the page and can't see variables of the test, hence urls as an
    // argument. "/cs-ab12.js" gives "cs"; other files give an empty list, which flat removes.
    const found = urls.map(async (url) => {
      const language = /\/([a-z]{2})-[\w-]+\.js$/.exec(url)?.[1];
      return language && (await (await fetch(url)).text()).includes('TR_CANCEL') ? [language] : [];
    });
    return (await Promise.all(found)).flat();
  }, urls);

/** The typefaces that the heading is really drawn with. */
const getHeadingFonts = async () => {
  const session = await app.page.context().newCDPSession(app.page);
  const { root } = await session.send('DOM.getDocument');
  // The CSS domain must be enabled before it can be asked for fonts.
  await session.send('CSS.enable');
  const { nodeId } = await session.send('DOM.querySelector', { nodeId: root.nodeId, selector: 'h1 span' });
  const { fonts } = await session.send('CSS.getPlatformFontsForNode', { nodeId });
  await session.detach();
  return fonts;
};

test("texts, numbers and dates follow the system's language, until another is chosen", async () => {
  app = await startApp({ env: { LANGUAGE: 'sk:cs', LANG: 'sk_SK.UTF-8' } });
  for (const text of ['Moje portfolio', /^\d+\s\d{3},\d\d\sUS\$$/, /^\p{Ll}+ 20\d\d$/u]) await app.see(text);
  const loaded = await app.page.evaluate(() =>
    performance.getEntriesByType('resource').map(({ name }) => name),
  );
  expect(await findCatalogues(loaded)).toEqual(['cs']);
  const told = (await app.world.services.requests('/')).map(({ headers }) => headers['accept-language']);
  // Services are expected to see this fixed header, not the system's language.
  expect(new Set(told.filter(Boolean))).toEqual(new Set(['en-US,en;q=0.9']));

  const requested: string[] = [];
  // Listening starts before the click, so files loaded earlier don't count.
  app.page.on('request', (request) => requested.push(request.url()));
  await app.page.getByTestId('@orvel/menu/settings-index').click();
  await app.page.getByRole('combobox', { name: 'Jazyk' }).click();
  await app.page.getByRole('option', { name: '中文' }).click();
  await app.see('语言与货币');
  expect(await findCatalogues(requested)).toEqual(['zh']);
  // Polled because a web font may arrive after the text.
  await expect.poll(getHeadingFonts).toMatchObject([{ isCustomFont: true }]);

  await app.restart();
  for (const text of ['我的资产组合', /^US\$\d+,\d{3}\.\d\d$/, /^20\d\d年\d+月$/]) await app.see(text);
});
