import type { AppName } from '../../tables/ROUTES.ts';

/** Whether wallets are opened and searched in an application. */
export const showsAccounts = (app: AppName): boolean => app === 'wallet' || app === 'dashboard';
