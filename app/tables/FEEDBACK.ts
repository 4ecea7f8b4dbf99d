/*
 * Holds the choices and the limit of the feedback form, from which the types of its values are
 * derived.
 */
import type { MessageId } from '@orvel/content';

/** Where in the application a bug shows. */
export const FEEDBACK_CATEGORIES = [
  { key: 'dashboard', label: 'TR_FEEDBACK_CATEGORY_DASHBOARD' },
  { key: 'account', label: 'TR_FEEDBACK_CATEGORY_ACCOUNT' },
  { key: 'settings', label: 'TR_FEEDBACK_CATEGORY_SETTINGS' },
  { key: 'send', label: 'TR_FEEDBACK_CATEGORY_SEND' },
  { key: 'receive', label: 'TR_FEEDBACK_CATEGORY_RECEIVE' },
  { key: 'trade', label: 'TR_FEEDBACK_CATEGORY_TRADE' },
  { key: 'other', label: 'TR_FEEDBACK_CATEGORY_OTHER' },
] as const satisfies { key: string; label: MessageId }[];

/**
 * Derived from the list, whose "as const" keeps each key literal: a new row extends this type by
 * itself.
 */
export type FeedbackCategory = (typeof FEEDBACK_CATEGORIES)[number]['key'];

/**
 * From worst to best, so a greater id is a better rating.
 */
export const FEEDBACK_RATINGS = [
  { id: 1, emoji: '😡' },
  { id: 2, emoji: '😕' },
  { id: 3, emoji: '😑' },
  { id: 4, emoji: '😊' },
  { id: 5, emoji: '😍' },
] as const;

/** In UTF-16 code units. */
export const FEEDBACK_TEXT_LIMIT = 1000;
