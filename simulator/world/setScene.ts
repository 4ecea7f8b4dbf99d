import type { Chains } from '../chain/Chains.ts';
import { TOKENS } from '../chain/ethereum/contracts.ts';
import { DAY } from '../chain/rates.ts';
import { toUnits } from '../chain/units.ts';
import { now } from '../now.ts';
import type { Scene } from './scenes.ts';

export async function setScene(chains: Chains, { past, tagged }: Scene): Promise<void> {
  const start = now();
  await Promise.all(
    Object.entries(past).map(async ([shortcut, transfers]) => {
      const { chain, coin } = await chains.get(shortcut)!;
      chain.addPast(
        transfers.map(([daysAgo, from, to, amount, more]) => ({
          time: daysAgo === 'pending' ? undefined : Math.round(start - daysAgo * DAY),
          from: from ?? undefined,
          to: to ?? undefined,
          amount: String(toUnits(amount, (more?.token ? TOKENS[more.token] : coin).decimals)),
          ...more,
        })),
      );
    }),
  );
  for (const address of tagged) (await chains.get('xrp')!).chain.setAccount!({ address, requiresTag: true });
}
