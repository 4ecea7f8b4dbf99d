/**
 * Holds the English texts for backing up a wallet, checking a backup and recovering from a seed.
 * The object is spread into `english`, where its keys become part of the `MessageId` type, so
 * renaming one affects callers and catalogues alike. An id repeated in an object spread later
 * would silently replace the one here. Names in braces are arguments: renaming one makes
 * translations that keep the old name fail the catalogue test. One argument,
 * `{TR_SEED_MANUAL_LINK}`, has the same name as an id in this object. Apostrophes as in "Don't"
 * are plain text, since a letter follows them.
 */
export const backup = {
  BACKUP_BACKUP_ALREADY_FAILED_DESCRIPTION:
    'A previous attempt to backup this device failed. Device backup may be done only once.',
  BACKUP_BACKUP_ALREADY_FAILED_HEADING: 'Backup failed',
  BACKUP_BACKUP_ALREADY_FINISHED_DESCRIPTION:
    'This Vexlon is already backed up. Keep your recovery seed somewhere safe.',
  BACKUP_BACKUP_ALREADY_FINISHED_HEADING: 'Backup already finished',
  SHAMIR_SEED: 'Shamir share backup',
  SHAMIR_SEED_DESCRIPTION:
    'Recover the wallet by combining lists of words together. These can be secured in different places for added security.',
  SINGLE_SEED: 'Standard seed backup',
  SINGLE_SEED_DESCRIPTION: 'Recover your wallet using a single list of English words.',
  TOAST_BACKUP_FAILED: 'Backup failed',
  TR_ADVANCED_RECOVERY: 'Advanced recovery',
  TR_ADVANCED_RECOVERY_NOT_SURE: 'Not sure how advanced method works?',
  TR_ADVANCED_RECOVERY_OPTION:
    'Spell each word with a keypad whose letters only your Vexlon shows. It takes longer, but this computer never sees your words.',
  TR_ADVANCED_RECOVERY_TEXT:
    'Spell each word of your recovery seed using the keypad below, according to where the letters are shown on your Vexlon screen.',
  TR_ALL_THE_WORDS: 'Enter all the words of your recovery seed on your Vexlon.',
  TR_BACKSPACE: 'Backspace',
  TR_BACKUP: 'Backup',
  TR_BACKUP_CHECKBOX_1_DESCRIPTION:
    'Make sure that you wrote down every word correctly and in the right order.',
  TR_BACKUP_CHECKBOX_1_TITLE: 'Check your backup in Device Settings before sending money to the wallet.',
  TR_BACKUP_CHECKBOX_2_DESCRIPTION:
    'Anyone who gets into your phone, computer or cloud storage could find the copy and take your coins.',
  TR_BACKUP_CHECKBOX_2_TITLE: 'Never take a photo or make a digital copy of the backup.',
  TR_BACKUP_CHECKBOX_3_DESCRIPTION:
    'Whoever has your recovery seed can take your coins. We will never ask you for it.',
  TR_BACKUP_CHECKBOX_3_TITLE: 'Keep your backup secured and never share it with anyone.',
  TR_BACKUP_CREATED: 'Wallet backup complete',
  TR_BACKUP_FINISHED_BUTTON: 'Continue to PIN',
  TR_BACKUP_FINISHED_TEXT:
    'Keep your recovery seed safe. It is the only way to get your coins back if your Vexlon is lost, stolen or damaged.',
  TR_BACKUP_IS_UNKNOWN: 'Is your wallet backed up?',
  TR_BACKUP_IS_UNKNOWN_DESCRIPTION: 'Your Vexlon tells this only once you have entered its PIN.',
  TR_BACKUP_RECOVERY_SEED_FAILED_DESC:
    'The backup was not completed. If your wallet holds any coins, send them somewhere else first. Then wipe your Vexlon and set it up again.',
  TR_BACKUP_RECOVERY_SEED_FAILED_TITLE: 'Backup failed',
  TR_BACKUP_SEED_IS_ULTIMATE:
    'Whoever has your recovery seed can take your coins. If you lose both the seed and your Vexlon, nobody can get your coins back, not even us.',
  TR_BACKUP_SUBHEADING_1:
    'Your Vexlon will show you the words of your {TR_SEED_MANUAL_LINK}. Write them down on paper, in the right order. They are the only way to get your coins back if your Vexlon is lost, stolen or damaged.',
  TR_BASIC_RECOVERY: 'Standard recovery',
  TR_BASIC_RECOVERY_OPTION:
    'Type the words on this computer, in the random order your Vexlon asks for. It takes a few minutes.',
  TR_CHECK_RECOVERY_SEED: 'Check backup',
  TR_CHECK_RECOVERY_SEED_DESC_K1:
    'Enter your recovery seed to check that you wrote it down correctly. Your Vexlon tells you which words to enter and compares them with its own.',
  TR_CHECK_RECOVERY_SEED_DESC_K2:
    'Enter your recovery seed to check that you wrote it down correctly. You do everything on your Vexlon, so this computer never sees your words.',
  TR_CHOSE_RECOVERY_TYPE: 'Choose how to enter your words',
  TR_CONTINUE_TO_PIN: 'Create PIN',
  TR_CREATE_BACKUP: 'Create backup',
  TR_DEVICE_DISCONNECTED_DURING_ACTION_DESCRIPTION:
    'Your Vexlon was disconnected during the backup process. We strongly recommend that you use the factory reset option in the Orvel settings to wipe your device and start the wallet backup process again.',
  TR_DEVICE_IN_RECOVERY_MODE: 'Vexlon is in recovery mode',
  TR_DRY_RUN_CHECK_ITEM_DESCRIPTION:
    'Nothing on your Vexlon will change. Enter a word only when your Vexlon asks for it.',
  TR_DRY_RUN_CHECK_ITEM_TITLE: 'I understand that this only checks my backup',
  TR_ENTER_ALL_WORDS_IN_CORRECT: 'Enter all the words',
  // TR_RANDOM_SEED_WORDS_DISCLAIMER follows.
  TR_ENTER_SEED_WORDS_INSTRUCTION: 'Enter the words of your recovery seed in the order shown on your Vexlon.',
  TR_FAILED_BACKUP:
    "Your backup failed. Don't send any coins to this wallet: if your Vexlon is lost or damaged, nobody can get them back.",
  TR_GO_TO_SECURITY: 'Create backup',
  TR_I_AM_IN_SAFE_PRIVATE_OR: 'You are in a private place',
  TR_I_HAVE_ENOUGH_TIME_TO_DO: 'You have enough time to back up your wallet',
  TR_I_UNDERSTAND_SEED_IS_IMPORTANT: 'You understand that your recovery seed is the key to your coins',
  TR_LEARN_ADVANCED_RECOVERY: 'Learn how to enter letters',
  TR_MAKE_SURE_NO_ONE_CAN_PEEK: 'Make sure that no one and no camera can see your Vexlon or your notes.',
  TR_ONBOARDING_CLICK_TO_CONFIRM: 'Click to confirm you understand the instructions below',
  TR_ONCE_YOU_BEGIN_THIS_PROCESS: "You can make the backup only once, and you can't pause it.",
  TR_ON_YOUR_COMPUTER_ENTER: 'Enter them on this computer, in the order shown on your Vexlon.',
  TR_RANDOM_SEED_WORDS_DISCLAIMER:
    'You may be asked to type some words that are not part of your recovery seed.',
  TR_RECOVERY_ERROR: 'Device recovery failed: {error}',
  TR_RECOVERY_FAILED: 'Recovery failed',
  TR_RECOVERY_MATRIX_DISPLAYED_ON_BRENIK: 'The letters are displayed on your Vexlon',
  TR_RECOVERY_TYPES_DESCRIPTION:
    'Choose how to enter your words. Advanced recovery is the safer way, because this computer never sees them.',
  TR_RECOVER_SUBHEADING:
    'If you want to recover an existing wallet, you can do so with your recovery seed. Select the number of words in your recovery seed.',
  TR_RECOVER_SUBHEADING_MODEL_SORN:
    "Using a Vexlon Model Sorn, the entire recovery process is done on the device's touchscreen.",
  TR_RECOVER_YOUR_WALLET_FROM: 'Recover wallet from seed',
  TR_SEED_CHECK_FAIL_TITLE: 'Backup check failed',
  TR_SEED_CHECK_SUCCESS_DESC:
    'The words that you entered match the recovery seed in your Vexlon. Put them back in their safe place.',
  TR_SEED_CHECK_SUCCESS_TITLE: 'Your backup is correct',
  TR_SEED_MANUAL_LINK: 'recovery seed',
  TR_SELECT_NUMBER_OF_WORDS: 'Select the number of words',
  TR_SELECT_RECOVERY_METHOD: 'Select recovery method',
  TR_SKIP_BACKUP: 'Skip Backup',
  TR_START_BACKUP: 'Begin backup',
  TR_START_RECOVERY: 'Start recovery',
  TR_USING_TOUCHSCREEN: 'Enter them on the touchscreen of your Vexlon.',
  TR_WALLET_RECOVERED_FROM_SEED: 'Recovery completed',
  TR_WORDS: '{count} words',
  TR_WORD_DOES_NOT_EXIST: 'Word "{word}" does not exist in bip39 word list.',
  TR_YOU_EITHER_HAVE_K1: 'Your seed may contain 12, 18, or 24 words.',
  TR_YOU_EITHER_HAVE_K2: 'Your seed may contain 12, 18, 20, 24, or 33 words.',
};
