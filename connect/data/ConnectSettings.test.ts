/*
 * Checks how the settings are put together from defaults, the host's wishes, the page's address
 * and the browser, and which of these wins. `parse` keeps its result for the next call, and
 * several tests rely on that by calling it twice. Page and browser are faked as globals, which
 * must be in place before `parse` runs and are removed after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ConnectSettings } from './ConnectSettings.ts';

// Settings build on those of the call before, so each test takes the module afresh.
let parse: (host?: object) => ConnectSettings;
let corsValidator: (url: unknown) => string | undefined;

beforeEach(async () => {
  // The reset has to come before the import, which would otherwise return the loaded module with
  // the settings of the test before.
  vi.resetModules();
  ({ parse, corsValidator } = (await import('./ConnectSettings.ts')).ConnectSettings);
});

afterEach(() => vi.unstubAllGlobals());

/**
 * The fake location has just the three fields given here, so code that reads another one gets
 * undefined.
 */
const openPage = (search: string, protocol = 'https:') =>
  vi.stubGlobal('location', { search, protocol, pathname: '/core/iframe.html' });

const DEFAULT_PAGE = 'https://connect.vexlon.example/8/iframe.html';

it('starts from the settings for an unknown page on the web', () => {
  expect(parse()).toMatchObject({
    env: 'web',
    popup: true,
    webusb: true,
    trustedHost: false,
    priority: 2,
    iframeSrc: DEFAULT_PAGE,
    interactionTimeout: 600,
  });
});

it('takes what the host may choose, and keeps it for the next call', () => {
  // Settings that the host may not choose. None of these values may show up in the result.
  const own = {
    configSrc: 'https://evil.example/',
    trustedHost: true,
    priority: 0,
    origin: 'file://',
    hostLabel: 'x',
  };
  // `popup` is given as text instead of a boolean, so the default of true has to stay.
  const first = parse({
    ...own,
    connectSrc: '/static/connect/',
    transportReconnect: true,
    popup: 'no',
    timestamp: 5,
  });
  expect(first).toMatchObject({
    configSrc: './data/config.json',
    trustedHost: false,
    priority: 2,
    iframeSrc: '/static/connect/iframe.html',
    transportReconnect: true,
    popup: true,
    timestamp: 5,
  });
  expect([first.origin, first.hostLabel]).toEqual([undefined, undefined]);
  // Only `popup` is given this time; the other two values come from the first call.
  expect(parse({ popup: false })).toMatchObject({ transportReconnect: true, popup: false, timestamp: 5 });
});

// Each value is read over an earlier true, so a false result shows that it was understood and not
// just ignored. Text counts as true only if it is exactly 'true', while the number 1 changes
// nothing.
it.each([
  [true, true],
  ['true', true],
  ['TRUE', false],
  ['1', false],
  [1, true],
])('reads debug %o over true as %o', (debug, expected) => {
  parse({ debug: true });
  expect(parse({ debug }).debug).toBe(expected);
});

// An incomplete manifest or null removes the old one, but a value of the wrong type, like the text
// in the last row, leaves it in place.
it.each([
  [
    { email: 'a@b.example', appUrl: 'app' },
    { email: 'a@b.example', appUrl: 'app' },
  ],
  [{ email: 'a@b.example' }, undefined],
  [null, undefined],
  ['text', { email: 'old', appUrl: 'old' }],
])('reads the manifest %o', (manifest, expected) => {
  parse({ manifest: { email: 'old', appUrl: 'old' } });
  expect(parse({ manifest }).manifest).toEqual(expected);
});

// The refused rows show the limits: plain http, a missing slash at the end, a port on a public
// host, a letter where the dot belongs, an allowed address inside another one, and ports of
// localhost outside the accepted ones, such as 3000 and 50000.
it.each([
  ['https://vexlon.example/', true],
  ['https://a.b-1.brenik.example/8/', true],
  ['http://vexlon.example/', false],
  ['https://vexlon.example', false],
  ['https://vexlon.example:8000/', false],
  ['https://brenikxexample/', false],
  ['https://evil.example/https://vexlon.example/', false],
  ['https://brenik.s3.amazonaws.com/', false],
  ['http://localhost:5000/', true],
  ['https://localhost:8999/', true],
  ['http://localhost:3000/', false],
  ['http://localhost:50000/', false],
  [undefined, false],
])('allows core pages at %s: %o', (address, isAllowed) => {
  // The validator returns the address itself, not a boolean.
  expect(corsValidator(address)).toBe(isAllowed ? address : undefined);
});

it.each([
  ['https://dev.vexlon.example/', 'https://dev.vexlon.example/iframe.html'],
  ['https://evil.example/', DEFAULT_PAGE],
])("takes the page's query for other core pages only from allowed hosts: %s", (address, iframeSrc) => {
  openPage(`?a=b&brenik-connect-src=${encodeURIComponent(address)}`);
  // The host's own `connectSrc` is used in neither case: a refused address in the query leads to
  // the default page. Debug is switched on in both.
  expect(parse({ connectSrc: 'https://other.example/' })).toMatchObject({ iframeSrc, debug: true });
});

it('survives a query that is no valid text', () => {
  // The last escape is cut short, so `decodeURIComponent` throws a URIError for it. The settings
  // must come out as if the query weren't there.
  openPage('?brenik-connect-src=%E0%A4%A');
  expect(parse()).toMatchObject({ iframeSrc: DEFAULT_PAGE, connectSrc: undefined });
});

it('never uses WebUSB on a page opened from a file', () => {
  openPage('', 'file:');
  // WebUSB is asked for here and still refused. The origin is made from the protocol and the path
  // of the page.
  expect(parse({ webusb: true })).toMatchObject({ webusb: false, origin: 'file:///core/iframe.html' });
});

it('knows the desktop program by its user agent', () => {
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (X11; Linux x86_64) Chrome/156.0 Orvel/0.1.0' });
  expect(parse().env).toBe('desktop');
  // An `env` named by the host goes before what the user agent says.
  expect(parse({ env: 'web' }).env).toBe('web');
});
