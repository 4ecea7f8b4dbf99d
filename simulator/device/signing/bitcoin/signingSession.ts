import type { Conversation } from '../../conversation.ts';
import type { Wallet } from '../wallet.ts';
import type { Coin } from './coins.ts';
import type { TxStream } from './txStream.ts';

/** What every step of one signing needs. */
export interface SigningSession {
  device: Conversation;
  coin: Coin;
  wallet: Wallet;
  stream: TxStream;
}
