import { createContext, useContext } from 'react';
import type { SendOperations, SendSetting } from './createSendOperations.ts';

/** Nothing here changes with typing: a field subscribes to its own value, and hundreds of others keep still. */
export type SendContextValue = SendSetting & SendOperations;

export const SendContext = createContext<SendContextValue | undefined>(undefined);

export const useSendFormContext = (): SendContextValue => {
  const value = useContext(SendContext);
  if (!value) throw new Error('useSendFormContext used without Context');
  return value;
};
