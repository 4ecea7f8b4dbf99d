/*
 * Holds the statements that a user confirms around a backup of the seed, three before it and three
 * after, as message ids to be translated where they are shown.
 */
import type { IconName } from '@orvel/components';
import type { MessageId } from '@orvel/content';

/**
 * Names a box apart from its texts. The two lists share no key, so one collection of ticked keys
 * can serve both.
 */
export type BackupCheckboxKey =
  | 'has-enough-time'
  | 'is-in-private'
  | 'understands-what-seed-is'
  | 'wrote-seed-properly'
  | 'made-no-digital-copy'
  | 'will-hide-seed';

/**
 * Title and description are ids, not texts.
 */
export interface BackupCheckbox {
  key: BackupCheckboxKey;
  title: MessageId;
  description: MessageId;
}

/**
 * About being ready: time, privacy and knowing what the seed is.
 */
export const PRE_BACKUP_CHECKBOXES: BackupCheckbox[] = [
  {
    key: 'has-enough-time',
    title: 'TR_I_HAVE_ENOUGH_TIME_TO_DO',
    description: 'TR_ONCE_YOU_BEGIN_THIS_PROCESS',
  },
  { key: 'is-in-private', title: 'TR_I_AM_IN_SAFE_PRIVATE_OR', description: 'TR_MAKE_SURE_NO_ONE_CAN_PEEK' },
  {
    key: 'understands-what-seed-is',
    title: 'TR_I_UNDERSTAND_SEED_IS_IMPORTANT',
    description: 'TR_BACKUP_SEED_IS_ULTIMATE',
  },
];

/**
 * About what was done with the written seed. Only these carry an icon.
 */
export const AFTER_BACKUP_CHECKBOXES: (BackupCheckbox & { icon: IconName })[] = [
  {
    key: 'wrote-seed-properly',
    title: 'TR_BACKUP_CHECKBOX_1_TITLE',
    description: 'TR_BACKUP_CHECKBOX_1_DESCRIPTION',
    icon: 'KEY',
  },
  {
    key: 'made-no-digital-copy',
    title: 'TR_BACKUP_CHECKBOX_2_TITLE',
    description: 'TR_BACKUP_CHECKBOX_2_DESCRIPTION',
    icon: 'PENCIL_LINE',
  },
  {
    key: 'will-hide-seed',
    title: 'TR_BACKUP_CHECKBOX_3_TITLE',
    description: 'TR_BACKUP_CHECKBOX_3_DESCRIPTION',
    icon: 'ANCHOR',
  },
];
