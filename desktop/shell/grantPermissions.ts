import type { Protocol } from 'devtools-protocol';
import type { DevTools } from './DevTools.ts';

/** What the application's page may do unasked. */
const PERMISSIONS = [
  'localNetworkAccess',
  'loopbackNetwork',
  'videoCapture',
  'clipboardReadWrite',
  'clipboardSanitizedWrite',
  'durableStorage',
] as Protocol.Browser.PermissionType[];

/** The names change from one browser version to the next, and one unknown name has the browser refuse them all. */
export const grantPermissions = async (devTools: Pick<DevTools, 'send'>, origin: string): Promise<void> => {
  for (let permissions = PERMISSIONS; ; )
    try {
      await devTools.send('Browser.grantPermissions', { origin, permissions });
      return;
    } catch (error) {
      const known = permissions.filter((name) => !(error as Error).message.endsWith(`: ${name}`));
      if (known.length === permissions.length) throw error;
      permissions = known;
    }
};
