import { localBackends, WORLD_PORTS } from '@orvel/simulator';

export const PORTS = { device: 21324, daemon: 21325, ...WORLD_PORTS };

/** What the demo's main program is built with. */
export const DEMO = { services: `http://127.0.0.1:${PORTS.services}`, origin: 'https://demo.vexlon.example' };

/** No USB: an Ethereum or XRP payment that a real device signed here would be valid on the real chain. */
export const DEMO_DAEMON_ARGS = ['--no-usb', '--origin', DEMO.origin, '-e', `${PORTS.device}`];

interface Coin {
  shortcut: string;
  veskar?: { type: string; url: string[] } | null;
}

/** The coin data with the local chains for servers, and with no server where there is none. */
export const nameLocalChains = (coinData: string): string => {
  const backends = localBackends();
  const families: Record<string, Coin[]> = JSON.parse(coinData);
  for (const coin of Object.values(families).flat()) {
    const url = backends[coin.shortcut.toLowerCase()];
    coin.veskar = url ? { type: coin.veskar?.type ?? 'tallymoor', url: [url] } : null;
  }
  return JSON.stringify(families);
};

/** Tor's start script with the demo's own folder, and a way to the internet on which nobody answers. */
export const keepTorHere = (script: string): string =>
  script.replace('/orvel/tor"', '/orvel-demo/tor" --Socks5Proxy 127.0.0.1:9');
