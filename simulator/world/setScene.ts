/*
 * Writes a scene into the chains: ages become times, decimal amounts become whole units, and
 * missing sides become undefined. The coins are filled side by side, each in a single change.
 */
import type { Chains } from '../chain/Chains.ts';
import { TOKENS } from '../chain/ethereum/contracts.ts';
import { DAY } from '../chain/rates.ts';
import { toUnits } from '../chain/units.ts';
import { now } from '../now.ts';
import type { Scene } from './scenes.ts';

export async function setScene(chains: Chains, { past, tagged }: Scene): Promise<void> {
  // Read once, so all coins count their days from the same moment.
  const start = now();
  await Promise.all(
    Object.entries(past).map(async ([shortcut, transfers]) => {
      const { server, coin } = await chains.get(shortcut)!;
      const list = transfers.map(([daysAgo, from, to, amount, more]) => ({
        time: daysAgo === 'pending' ? undefined : Math.round(start - daysAgo * DAY),
        from: from ?? undefined,
        to: to ?? undefined,
        amount: String(toUnits(amount, (more?.token ? TOKENS[more.token] : coin).decimals)),
        ...more,
      }));
      server.history.change((chain) => chain.addPast(list));
    }),
  );
  // Runs after the past is in, since the usual scene funds the tagged account with a payment that
  // has no tag.
  const { history } = (await chains.get('xrp')!).server;
  for (const address of tagged) history.change((chain) => chain.setAccount!({ address, requiresTag: true }));
}
