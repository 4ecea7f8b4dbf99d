/*
 * Checks the public keys, addresses and account descriptors of DeviceCommands against fixed values
 * for one known seed. Setup builds a chain in which each link needs the one before: a simulated
 * device, a daemon on that device's port, and a DeviceList that talks to the daemon's URL. The
 * tests share this chain and reach the commands through the `use` helper, which runs their work
 * inside the device's `run`.
 */
import { type StartedDaemon, type StartedDevice, startDaemon, startDevice } from '@orvel/simulator';
import { BridgeV2 } from '@orvel/transport';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { type BitcoinCoinInfo, CoinInfo, ConnectSettings, DataManager } from '../data/index.ts';
import { SEED, waitFor } from '../test/startHost.ts';
import { pathUtils } from '../utils/index.ts';
import type { DeviceCommands } from './DeviceCommands.ts';
import { DeviceList } from './DeviceList.ts';

const coin = (name: string) => CoinInfo.getCoinInfo(name) as BitcoinCoinInfo;
const path = (text: string) => pathUtils.getHDPath(text);

// Published account keys of this seed.
const LEGACY =
  'xpub6BosfCnifzxcFwrSzQiqu2DBVTshkCXacvNsWGYJVVhhawA7d4R5WSWGFNbi8Aw6ZRc1brxMyWMzG3DSSSSoekkudhUd9yLb6qx39T9nMdj';
const NATIVE =
  'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs';
const TAPROOT =
  'xpub6BgBgsespWvERF3LHQu6CnqdvfEvtMcQjYrcRzx53QJjSxarj2afYWcLteoGVky7D3UKDP9QyrLprQ3VCECoY49yfdDEHGCtMMj92pReUsQ';

// The two versions lie on either side of the 2.0.10 limit in getHDNode, so the same expected keys
// cover both the direct route and the one through getBitcoinHDNode.
describe.each(['2.4.3', '2.0.9'])('with firmware %s', (firmware) => {
  let device: StartedDevice;
  let daemon: StartedDaemon;
  let list: DeviceList;
  beforeAll(async () => {
    await DataManager.load(ConnectSettings.parse({ popup: false }));
    device = await startDevice({ seed: SEED, auto: true, firmware });
    daemon = await startDaemon({ devices: [device.port] });
    list = new DeviceList([new BridgeV2(daemon.url)]);
    await list.init();
  });
  afterAll(async () => {
    // The list goes first, so its stream is stopped before the daemon it listens to.
    list.dispose();
    await Promise.all([device.stop(), daemon.stop()]);
  });

  /** Does something with the commands of the device, and gives it back. */
  const use = async (work: (commands: DeviceCommands) => Promise<void>) => {
    // `init` starts the stream without waiting for devices to be read, so the device may not be
    // loaded yet.
    const taken = await waitFor(() => list.allDevices().find(({ loaded }) => loaded));
    await taken.run(() => work(taken.getCommands()));
  };

  test('account keys come in the form of their kind', () =>
    use(async (commands) => {
      const legacy = await commands.getHDNode(path("m/44'/0'/0'"), coin('btc'));
      expect(legacy).toMatchObject({ xpub: LEGACY, serializedPath: "m/44'/0'/0'", depth: 3 });
      expect(legacy.xpubSegwit).toBeUndefined();
      const native = await commands.getHDNode(path("m/84'/0'/0'"), coin('btc'));
      expect(native).toMatchObject({ xpub: expect.stringMatching(/^xpub/), xpubSegwit: NATIVE });
      // Without a coin the key stays as the device sent it, on either firmware.
      expect((await commands.getHDNode(path("m/44'/0'/0'"))).xpub).toBe(LEGACY);
    }));

  // Older firmware knows fewer of them.
  if (firmware !== '2.4.3') return;
  test('accounts are named as their backends know them', () =>
    use(async (commands) => {
      const accounts = [
        await commands.getAccountDescriptor(coin('btc'), path("m/84'/0'/0'")),
        await commands.getAccountDescriptor(coin('btc'), path("m/86'/0'/0'")),
        await commands.getAccountDescriptor(CoinInfo.getCoinInfo('eth')!, path("m/44'/60'/0'/0/0")),
        await commands.getAccountDescriptor(CoinInfo.getCoinInfo('xrp')!, path("m/44'/144'/0'/0/0")),
        await commands.getAccountDescriptor(CoinInfo.getCoinInfo('xlm')!, 0),
      ];
      // The order follows the calls above. Stellar matches no branch of getAccountDescriptor,
      // hence the undefined at the end.
      expect(accounts.map((account) => account?.descriptor)).toEqual([
        NATIVE,
        `tr([5c9e228d/86'/0'/0']${TAPROOT}/<0;1>/*)`,
        '0x9858EfFD232B4033E47d90003D41EC34EcaEda94',
        'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
        undefined,
      ]);
    }));
});
