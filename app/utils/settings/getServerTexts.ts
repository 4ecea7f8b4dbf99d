import type { MessageId } from '@orvel/content';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { getNetwork } from '../network/getNetwork.ts';

/** What a coin's server is called, and an example of its address: XRP has no indexer but its ledger's nodes. */
export const getServerTexts = (coin: NetworkSymbol): { title: MessageId; example: string } =>
  getNetwork(coin)?.networkType === 'ripple'
    ? { title: 'SETTINGS_ADV_COIN_SERVER_TITLE', example: `wss://${coin}1.ledger.example/` }
    : { title: 'SETTINGS_ADV_COIN_TALLYMOOR_TITLE', example: `https://${coin}1.tallymoor.example/` };
