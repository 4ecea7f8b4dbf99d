/*
 * Runs the start of the core end to end: settings are parsed, the data files loaded, and the
 * parsed lists then asked for releases, schemas and rights. `openPage` must come before `start`,
 * because loading reads the stubbed `location` and `fetch`; a test that leaves it out runs as if
 * there were no page. The modules under test keep their state between tests: settings carry over
 * from one parse to the next, and parsed lists stay until another load replaces them. Cases
 * therefore name the settings they depend on.
 */
import { readFile } from 'node:fs/promises';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { CoinInfo, ConnectSettings, DataManager, FirmwareInfo, TransportInfo } from './index.ts';

const PAGE = 'http://localhost/static/connect/';
const SERVER = 'https://data.vexlon.example/';

const readReleases = (file: string) =>
  readFile(`${import.meta.dirname}/../../simulator/services/firmware/${file}`, 'utf8');
const ILVAR_RELEASES = await readReleases('releases.json');
const SORN_RELEASES = await readReleases('2/releases.json');
const MAKERS = {
  [`${SERVER}firmware/releases.json`]: ILVAR_RELEASES,
  [`${SERVER}firmware/2/releases.json`]: SORN_RELEASES,
};

/** What a test lets the network answer in place of the files: a text, or a failure. */
type Answers = Record<string, string | Error | Promise<string> | 'silence'>;

/** A page at `PAGE` whose files are those that lie beside the core page; the makers' server can't be reached. */
const openPage = (answers: Answers = {}) => {
  const requests: string[] = [];
  // An empty `location` is enough: it is truthy, so `DataManager` takes this for a page and trusts
  // the host only if it is whitelisted.
  vi.stubGlobal('window', { location: {} });
  vi.stubGlobal('location', { href: `${PAGE}iframe.html`, protocol: 'http:', search: '' });
  vi.stubGlobal('fetch', async (url: string, { signal }: RequestInit) => {
    requests.push(url);
    // Answers are found without the query, so `data/config.json?r=1234` still meets the key
    // `data/config.json`. Addresses outside `PAGE` keep their full form as key.
    const address = url.replace(/\?.*/, '');
    const answer = answers[address.replace(PAGE, '')];
    // Settles only when the caller's signal aborts, so it suits requests that carry one.
    if (answer === 'silence') {
      return new Promise((_, reject) => {
        signal!.addEventListener('abort', () => reject(signal!.reason));
      });
    }
    if (answer instanceof Error) throw answer;
    // Awaiting lets a test hand in a promise and hold the response back until it resolves.
    if (answer !== undefined) return new Response(await answer);
    if (!address.startsWith(PAGE)) throw new TypeError('Failed to fetch');
    return new Response(await readFile(`${import.meta.dirname}/../public/${address.slice(PAGE.length)}`));
  });
  return requests;
};

/**
 * `parse` builds on the settings of the call before, so `env`, `popup` and `debug` are given
 * afresh here. `load` completes its settings in place; the copy keeps that from leaking into the
 * next parse. `origin` is added afterwards because `parse` takes none from the host.
 */
const start = async (host: object, origin?: string, withAssets?: boolean) => {
  const settings = {
    ...ConnectSettings.parse({ env: 'desktop', popup: false, debug: false, ...host }),
    origin,
  };
  await DataManager.load(settings, withAssets);
  return settings;
};

const device = (major_version: number, minor_version: number, patch_version: number, more: object = {}) => ({
  major_version,
  minor_version,
  patch_version,
  ...more,
});

beforeEach(() => {
  DataManager.config = undefined;
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

describe('the start', () => {
  it('has all its data without a page and without the network', async () => {
    const settings = await start({});
    expect(settings.trustedHost).toBe(true);
    expect(CoinInfo.getCoinInfo('btc')?.name).toBe('Bitcoin');
    expect(TransportInfo.getBridgeInfo().version).toEqual([2, 0, 27]);
    expect(DataManager.getProtobufMessages()).toHaveProperty('nested');
  });

  it("offers the firmware that the makers' server lists, and none of its own", async () => {
    openPage(MAKERS);
    await start({});
    expect(FirmwareInfo.getRelease(device(1, 9, 0))?.release.version).toEqual([1, 10, 4]);
    expect(FirmwareInfo.getRelease(device(2, 3, 0))?.release.version).toEqual([2, 4, 3]);
    // The same lists are loaded again, now with the server out of reach, so the carried copies
    // replace what the first start had kept.
    openPage();
    await start({});
    expect(FirmwareInfo.getRelease(device(1, 9, 0))).toBeUndefined();
    expect(FirmwareInfo.getRelease(device(2, 3, 0))).toBeUndefined();
  });

  // The error page fails as JSON, the other model's list fails on its major version (2 instead of
  // 1), and the last one on the missing minimum versions. Each makes the request count as not
  // come, which leads to the fallback.
  it.each([
    ['is silent', 'silence'],
    ['sends an error page', '<html>'],
    ['sends releases of the other model', SORN_RELEASES],
    ['sends releases without their versions', '[{"version": [1, 11, 0]}]'],
  ])("takes the carried list when the makers' server %s", async (_, answer) => {
    // Stands in for the limit of 60 seconds, whatever duration is asked for. The silent server
    // then fails after 50 ms, and the start needn't sit out its own wait of 5 seconds.
    vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => {
      const controller = new AbortController();
      setTimeout(() => controller.abort(), 50);
      return controller.signal;
    });
    openPage({
      [`${SERVER}firmware/releases.json`]: answer,
      'data/firmware/1/releases.json': ILVAR_RELEASES,
    });
    await start({});
    expect(FirmwareInfo.getRelease(device(1, 9, 0))?.release.version).toEqual([1, 10, 4]);
  });

  it('goes on without a slow server, takes its late answer, and asks again where none has come', async () => {
    // `setImmediate` stays real, since the loop below needs true turns of the event loop for the
    // file reads.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    let answerLate = (_: string) => {};
    const late = new Promise<string>((resolve) => {
      answerLate = resolve;
    });
    // The first model's request stays open, while the second model's has no answer here and fails
    // at once. The two thus reach `complete` in different states.
    const answers: Answers = {
      [`${SERVER}firmware/releases.json`]: late,
      'data/firmware/2/releases.json': '[]',
    };
    openPage(answers);
    let hasStarted = false;
    const started = start({}).then(() => (hasStarted = true));
    // One jump of 5 seconds wouldn't do: the wait for the server begins only after the
    // configuration has been read. Each round moves the faked clock and then lets real reads
    // finish.
    while (!hasStarted) {
      await vi.advanceTimersByTimeAsync(1000);
      await new Promise(setImmediate);
    }
    await started;
    expect(FirmwareInfo.getFirmwareStatus(device(1, 9, 0))).toBe('unknown');

    const onArrival = vi.fn();
    // The stub looks into this object at each request, so the server can be reached for the second
    // model from now on.
    answers[`${SERVER}firmware/2/releases.json`] = SORN_RELEASES;
    // Asks anew for the second model, whose failed request was cleared, but joins the first
    // model's open request instead of sending another.
    DataManager.complete(onArrival);
    await vi.waitFor(() => expect(FirmwareInfo.getFirmwareStatus(device(2, 3, 0))).toBe('outdated'));
    answerLate(ILVAR_RELEASES);
    await vi.waitFor(() => expect(onArrival).toHaveBeenCalledTimes(2));
    expect(FirmwareInfo.getFirmwareStatus(device(1, 9, 0))).toBe('outdated');
    // Both lists have come and are no longer awaited, so a further call has nothing to ask and the
    // count stays at 2.
    DataManager.complete(onArrival);
    await new Promise(setImmediate);
    expect(onArrival).toHaveBeenCalledTimes(2);
  });

  it.each<[string, Answers[string]]>([
    ['data/config.json', '{}'],
    ['data/coins.json', '{}'],
    ['data/coins.json', '{"bitcoin": [{}]}'],
    ['data/coins.json', '{"bitcoin": ['],
    ['data/firmware/2/releases.json', '{}'],
    ['data/bridge/releases.json', '[]'],
    ['data/messages/messages.json', '{}'],
    ['data/messages/messages.json', new TypeError('Failed to fetch')],
  ])('fails with one error that names %s', async (file, answer) => {
    // Just one file is spoilt per case. For the firmware list that is the carried copy, which is
    // needed because the server can't be reached either.
    openPage({ [file]: answer });
    await expect(start({})).rejects.toThrow(`./${file}`);
  });

  it('passes over the cache of a browser, and of nothing else', async () => {
    const requests = openPage();
    await start({ env: 'web', timestamp: 1234 });
    expect(requests).toContain(`${PAGE}data/config.json?r=1234`);
    expect(requests).toContain(`${PAGE}data/messages/messages.json?r=1234`);
    // Emptied in place, because the stub goes on pushing to this same array.
    requests.length = 0;
    // The timestamp 1234 is still in the settings, but `env` is "desktop" again, so no query is
    // added.
    await start({});
    expect(requests.filter((address) => address.includes('?'))).toEqual([]);
  });
});

describe('what a host may do', () => {
  it.each([
    // Origin, settings; then: trusted, popup, debug, priority.
    ['http://localhost', {}, true, false, true, 2],
    ['file://', {}, true, false, true, 2],
    ['http://localhost:8088', {}, true, false, true, 0],
    ['https://a.wallet.vexlon.example', {}, true, false, true, 0],
    ['https://vexlon.example', { popup: true }, false, true, true, 0],
    ['https://vexlon.example.evil.example', {}, false, true, false, 2],
    ['https://vexlon.example@evil.example', {}, false, true, false, 2],
    ['https://brenik.s3.amazonaws.com', {}, false, true, false, 2],
    ['unknown', {}, false, true, false, 2],
    ['null', {}, false, true, false, 2],
    [undefined, {}, false, true, false, 2],
  ])('%s %o', async (origin, host, trustedHost, popup, debug, priority) => {
    openPage();
    // Debug and WebUSB are asked for in every row, so a false in the result is the work of `load`.
    const settings = await start({ debug: true, webusb: true, ...host }, origin, false);
    expect(settings).toMatchObject({ trustedHost, popup, debug, priority, webusb: !popup });
  });

  it('allows device management in popup mode to listed hosts', async () => {
    openPage();
    await start({}, 'https://www.brenik.example', false);
    expect(DataManager.isManagementAllowed()).toEqual({ origin: 'brenik.example' });
    // This host is on the whitelist, yet management has a list of its own.
    await start({}, 'https://vexlon.example', false);
    expect(DataManager.isManagementAllowed()).toBeUndefined();
  });

  it("labels the desktop's own pages with a blank", async () => {
    openPage();
    expect((await start({}, 'http://localhost', false)).hostLabel).toBe(' ');
  });
});

it("picks the schema by the firmware's version", async () => {
  await start({}, undefined, false);
  const [base] = DataManager.getConfig().messages;
  // Position 0 of a range is for major version 1, position 1 for 2. So 2.0.9 is held against 2.0.0
  // to 2.0.9, bounds included, and is old; 1.5.0 lies below both ranges and gets the default. An
  // entry without `max` is open upwards.
  DataManager.getConfig().messages = [
    { name: 'old', json: '', range: { min: ['1.6.0', '2.0.0'], max: ['1.8.9', '2.0.9'] } },
    { ...base!, range: { min: ['1.9.0', '2.1.0'] } },
  ];
  DataManager.messages = { old: { old: true }, default: { old: false } };
  const isOld = (version?: number[]) =>
    'old' in DataManager.getProtobufMessages(version) &&
    Reflect.get(DataManager.getProtobufMessages(version), 'old');
  expect([[1, 8, 0], [2, 0, 9], [1, 9, 0], [2, 1, 0], [1, 5, 0], [], undefined].map(isOld)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
    false,
  ]);
});

// Missing firmware is told before any release is looked up. 2.4.3 is what the list offers to
// 2.3.0, so a device that has it finds nothing newer and is valid.
it.each([
  ['none', device(2, 0, 3, { bootloader_mode: true, firmware_present: false })],
  ['unknown', device(1, 8, 0, { bootloader_mode: true, firmware_present: true })],
  ['unknown', device(1, 6, 1)],
  ['outdated', device(1, 9, 0, { bootloader_mode: false })],
  ['outdated', device(2, 3, 0)],
  ['valid', device(2, 4, 3)],
])('tells the firmware status "%s"', async (status, features) => {
  openPage(MAKERS);
  await start({});
  expect(FirmwareInfo.getFirmwareStatus(features)).toBe(status);
});
