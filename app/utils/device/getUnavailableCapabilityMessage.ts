/*
 * Maps the reason for a missing capability to a message, with one exception for major version 1.
 */
import type { MessageId } from '@orvel/content';

const MESSAGES: Record<string, MessageId> = {
  'no-capability': 'FW_CAPABILITY_NO_CAPABILITY',
  'no-support': 'FW_CAPABILITY_NO_SUPPORT',
  'update-required': 'FW_CAPABILITY_UPDATE_REQUIRED',
  'brenik-connect-outdated': 'FW_CAPABILITY_CONNECT_OUTDATED',
};

/** Why a device can't do something. */
export const getUnavailableCapabilityMessage = (
  reason: string | undefined,
  majorVersion: number,
): MessageId | undefined => {
  if (reason === 'no-support' && majorVersion === 1) return 'FW_CAPABILITY_SUPPORTED_IN_K2';
  // Looking at own keys alone keeps inherited names such as "toString" from passing as messages.
  return reason && Object.hasOwn(MESSAGES, reason) ? MESSAGES[reason] : undefined;
};
