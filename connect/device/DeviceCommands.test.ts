import { type StartedDaemon, type StartedDevice, startDaemon, startDevice } from '@orvel/simulator';
import { BridgeV2 } from '@orvel/transport';
import { afterEach, expect, test } from 'vitest';
import { type BitcoinCoinInfo, CoinInfo, ConnectSettings, DataManager } from '../data/index.ts';
import '../test/patience.ts';
import { SEED, waitFor } from '../test/startHost.ts';
import { pathUtils } from '../utils/index.ts';
import { DeviceList } from './DeviceList.ts';

let programs: (StartedDaemon | StartedDevice)[] = [];
let list: DeviceList;
afterEach(async () => {
  list.dispose();
  await Promise.all(programs.map((program) => program.stop()));
});

/** Does something with the commands of a device that is started for it. */
const use = async <Result>(
  options: Parameters<typeof startDevice>[0],
  work: (
    commands: ReturnType<NonNullable<ReturnType<DeviceList['getDevice']>>['getCommands']>,
  ) => Promise<Result>,
) => {
  await DataManager.load(ConnectSettings.parse({ popup: false }));
  const started = await startDevice({ seed: SEED, auto: true, ...options });
  const daemon = await startDaemon({ devices: [started.port] });
  programs = [started, daemon];
  list = new DeviceList([new BridgeV2(daemon.url)]);
  await list.init();
  const device = await waitFor(() => list.allDevices().find(({ loaded }) => loaded));
  let result: Result | undefined;
  await device.run(async () => {
    result = await work(device.getCommands());
  });
  return result!;
};

const coin = (name: string) => CoinInfo.getCoinInfo(name) as BitcoinCoinInfo;
const path = (text: string) => pathUtils.getHDPath(text);

// Published account keys of this seed.
const LEGACY =
  'xpub6BosfCnifzxcFwrSzQiqu2DBVTshkCXacvNsWGYJVVhhawA7d4R5WSWGFNbi8Aw6ZRc1brxMyWMzG3DSSSSoekkudhUd9yLb6qx39T9nMdj';
const NATIVE =
  'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs';
const TAPROOT =
  'xpub6BgBgsespWvERF3LHQu6CnqdvfEvtMcQjYrcRzx53QJjSxarj2afYWcLteoGVky7D3UKDP9QyrLprQ3VCECoY49yfdDEHGCtMMj92pReUsQ';

test.each(['2.4.3', '2.0.9'])(
  'account keys come in the form of their kind, from firmware %s',
  async (firmware) => {
    const nodes = await use({ firmware }, async (commands) => ({
      legacy: await commands.getHDNode(path("m/44'/0'/0'"), coin('btc')),
      native: await commands.getHDNode(path("m/84'/0'/0'"), coin('btc')),
      plain: await commands.getHDNode(path("m/44'/0'/0'")),
    }));
    expect(nodes.legacy).toMatchObject({ xpub: LEGACY, serializedPath: "m/44'/0'/0'", depth: 3 });
    expect(nodes.legacy.xpubSegwit).toBeUndefined();
    expect(nodes.native.xpubSegwit).toBe(NATIVE);
    expect(nodes.native.xpub).toMatch(/^xpub/);
    expect(nodes.plain.xpub).toBe(LEGACY);
  },
);

test('accounts are named as their backends know them', async () => {
  const accounts = await use({}, async (commands) => [
    await commands.getAccountDescriptor(coin('btc'), path("m/84'/0'/0'")),
    await commands.getAccountDescriptor(coin('btc'), path("m/86'/0'/0'")),
    await commands.getAccountDescriptor(CoinInfo.getCoinInfo('eth')!, path("m/44'/60'/0'/0/0")),
    await commands.getAccountDescriptor(CoinInfo.getCoinInfo('xrp')!, path("m/44'/144'/0'/0/0")),
    await commands.getAccountDescriptor(CoinInfo.getCoinInfo('xlm')!, 0),
  ]);
  expect(accounts.map((account) => account?.descriptor)).toEqual([
    NATIVE,
    `tr([5c9e228d/86'/0'/0']${TAPROOT}/<0;1>/*)`,
    '0x9858EfFD232B4033E47d90003D41EC34EcaEda94',
    'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
    undefined,
  ]);
});
