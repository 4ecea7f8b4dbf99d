import { access } from './access.ts';
import { accounts } from './accounts.ts';
import { backup } from './backup.ts';
import { buy } from './buy.ts';
import { common } from './common.ts';
import { connection } from './connection.ts';
import { dashboard } from './dashboard.ts';
import { dialogs } from './dialogs.ts';
import { exchange } from './exchange.ts';
import { firmware } from './firmware.ts';
import { guide } from './guide.ts';
import { labeling } from './labeling.ts';
import { networks } from './networks.ts';
import { notifications } from './notifications.ts';
import { onboarding } from './onboarding.ts';
import { receive } from './receive.ts';
import { sell } from './sell.ts';
import { send } from './send.ts';
import { settings } from './settings.ts';
import { signMessage } from './signMessage.ts';
import { trade } from './trade.ts';
import { transactions } from './transactions.ts';
import { application } from './unshown/application.ts';
import { deviceSettings } from './unshown/deviceSettings.ts';
import { landing } from './unshown/landing.ts';
import { setup } from './unshown/setup.ts';
import { wallet } from './unshown/wallet.ts';
import { updates } from './updates.ts';

/**
 * Every text of the application in English, by message id, in ICU MessageFormat.
 *
 * Amounts, dates and names arrive as finished texts, so arguments are plain: `{amount}`. A number before a
 * plural is an argument of its own: `{count} {count, plural, one {wallet} other {wallets}}`. The tags strong,
 * a, em and p have no attributes; the caller says what they become. No apostrophe stands right before a
 * brace or a tag, where it would quote them. `unshown/` holds texts that no screen names; catalogues
 * translate them all the same.
 */
export const english = {
  ...access,
  ...accounts,
  ...backup,
  ...buy,
  ...common,
  ...connection,
  ...dashboard,
  ...dialogs,
  ...exchange,
  ...firmware,
  ...guide,
  ...labeling,
  ...networks,
  ...notifications,
  ...onboarding,
  ...receive,
  ...sell,
  ...send,
  ...settings,
  ...signMessage,
  ...trade,
  ...transactions,
  ...updates,
  ...application,
  ...deviceSettings,
  ...landing,
  ...setup,
  ...wallet,
};

export type MessageId = keyof typeof english;

/** The texts of one language. An id that it lacks shows its English text. */
export type MessageCatalogue = Partial<Record<MessageId, string>>;
