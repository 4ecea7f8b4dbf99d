/*
 * Puts a ledger server's report into the common form, with a fixed name and six decimals. The
 * caller has to add the url; the reserves, which are in XRP and not in drops, aren't passed on.
 */
import type { ServerInfo } from '../records.ts';

export interface LedgerServerInfo {
  buildVersion: string;
  validatedLedger: {
    ledgerVersion: number;
    hash: string;
    /** XRP as decimal text. */
    reserveBaseXRP: string;
    reserveIncrementXRP: string;
  };
}

export const transformServerInfo = ({
  buildVersion,
  validatedLedger,
}: LedgerServerInfo): Omit<ServerInfo, 'url'> => ({
  name: 'Ripple',
  shortcut: 'xrp',
  testnet: false,
  version: buildVersion,
  decimals: 6,
  blockHeight: validatedLedger.ledgerVersion,
  blockHash: validatedLedger.hash,
});
