import { resolveStaticPath } from '../../utils/env/environment.ts';
import type { AppAction } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

const STREAMS = ['DEVICE_EVENT', 'UI_EVENT', 'TRANSPORT_EVENT', 'BLOCKCHAIN_EVENT'];

export const CORE_PAGE = { connectSrc: resolveStaticPath('connect/'), webusb: false };

/** Starts the device API core, whose events become actions. */
export const initConnect =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    // Before the start, which already reports the transport and the devices.
    for (const stream of STREAMS)
      connect.on(stream, ({ event: _, ...action }) => dispatch(action as AppAction));
    await connect.init({
      ...CORE_PAGE,
      transportReconnect: true,
      debug: false,
      popup: false,
      // Without a remembered wallet to show, "connect your device" would flash up before the device is known.
      pendingTransportEvent: !getState().devices.length,
      manifest: { email: 'info@vexlon.example', appUrl: '@brenik/orvel' },
    });
    dispatch({ type: '@orvel/brenik-connect-initialized' });
  };
