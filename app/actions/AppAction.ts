import type { ApplicationActions } from './types/applicationActions.ts';
import type { CoreEvents } from './types/coreEvents.ts';
import type { FlowActions } from './types/flowActions.ts';
import type { TradeActions } from './types/tradeActions.ts';
import type { WalletActions } from './types/walletActions.ts';

interface ActionFields extends ApplicationActions, CoreEvents, FlowActions, TradeActions, WalletActions {}

/** The whole vocabulary: "@", the family, "/" and the event; the core's events keep their own names. */
export type ActionType = keyof ActionFields;

export type ActionOf<Type extends ActionType> = { type: Type } & ActionFields[Type];

export type AppAction = { [Type in ActionType]: ActionOf<Type> }[ActionType];
