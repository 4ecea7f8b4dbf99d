/**
 * Holds the English texts about labels: the buttons that add or edit one, and the notes on where
 * the labels are kept. A word in braces is a placeholder and has to match the name of a value
 * passed with the text. For example, LABELING_ACCOUNT with the networkName "Bitcoin" and the index
 * 2 gives "Bitcoin #2".
 */
export const labeling = {
  LABELING_ACCOUNT: '{networkName} #{index}',
  TR_CONNECTED_TO_PROVIDER: 'Connected to {provider} as {user}',
  TR_CONNECTED_TO_PROVIDER_LOCALLY: 'Labels are saved on this computer',
  TR_LABELING: 'Labeling',
  TR_LABELING_ADD_ACCOUNT: 'Rename',
  TR_LABELING_ADD_ADDRESS: 'Add label',
  TR_LABELING_ADD_OUTPUT: 'Add label',
  TR_LABELING_ADD_WALLET: 'Rename',
  TR_LABELING_EDITED_LABEL: 'Renamed',
  TR_LABELING_EDIT_ACCOUNT: 'Rename',
  TR_LABELING_EDIT_ADDRESS: 'Edit label',
  TR_LABELING_EDIT_OUTPUT: 'Edit label',
  TR_LABELING_EDIT_WALLET: 'Edit label',
  TR_LABELING_ENABLED: 'Labels',
  TR_LABELING_FEATURE_ALLOWS:
    'Give your wallets, accounts, addresses and transactions names of your own. They are saved in encrypted files.',
  TR_LABELING_NOT_SYNCED: 'Your labels are not saved yet',
  TR_TO_MAKE_YOUR_LABELS_PERSISTENT: 'Connect a cloud drive or choose this computer to keep your labels.',
  TR_YOUR_LABELING_IS_SYNCED:
    "Your labels are encrypted and kept in sync. You'll see them on every computer where you use your Vexlon with this cloud drive.",
  TR_YOUR_LABELING_IS_SYNCED_LOCALLY:
    'Your labels are encrypted and stay on this computer. They are not synced to others.',
};
