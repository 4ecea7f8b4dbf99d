/*
 * Translates the script type names of requests into the four script kinds and refuses those that
 * the coin or the firmware does not support. Input and output names share one lookup, so callers
 * need not say which side a name comes from.
 */
import type { Conversation } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import type { Coin } from './coins.ts';
import type { ScriptKind } from './script.ts';

const inputKinds: Record<string, ScriptKind> = {
  SPENDADDRESS: 'legacy',
  SPENDMULTISIG: 'legacy',
  SPENDWITNESS: 'native',
  SPENDP2SHWITNESS: 'nested',
  SPENDTAPROOT: 'taproot',
};

const outputKinds: Record<string, ScriptKind> = {
  PAYTOADDRESS: 'legacy',
  PAYTOMULTISIG: 'legacy',
  PAYTOWITNESS: 'native',
  PAYTOP2SHWITNESS: 'nested',
  PAYTOTAPROOT: 'taproot',
};

/** How coins under an input or output script type are locked; the device refuses what the coin doesn't have. */
export const scriptKind = (device: Conversation, coin: Coin, scriptType?: string | null): ScriptKind => {
  const type = scriptType ?? 'SPENDADDRESS';
  const kind = inputKinds[type] ?? outputKinds[type];
  // Legacy is open to every coin, nested and native need xpubNative, and taproot needs both the
  // coin's support and recent enough firmware. An unknown name leaves kind undefined, which
  // satisfies none of these and ends in the failure below.
  const known =
    kind === 'taproot'
      ? coin.taproot && isAtLeast(device.firmware, [1, 10, 4], [2, 4, 3])
      : kind === 'legacy' || (kind && coin.xpubNative);
  return known ? kind! : device.fail('Failure_DataError', `Invalid script type: ${type}`);
};
