/*
 * Starts the application on a prepared state, under a strip that warns about the pretend coins.
 * The strip is put into the document first, since a popover can be shown only once it is there;
 * showing and mounting follow in a task of their own.
 */
import { mountApp } from '../mountApp.tsx';
import { rootReducer } from '../reducers/rootReducer.ts';
import { startInOwnTask } from '../startInOwnTask.ts';
import './demo.css';

const strip = document.createElement('aside');
strip.className = 'demo-strip';
// A manual popover isn't closed by Escape or by a click elsewhere.
strip.popover = 'manual';
strip.textContent =
  'Demo: pretend coins and a publicly known seed. Never send real coins to these addresses.';
document.body.prepend(strip);

// The demo's servers are on this computer, so it can pay without a network.
Object.defineProperty(navigator, 'onLine', { value: true });

/**
 * With 'first-run' in the query this state is used as it is; otherwise the first run counts as
 * done and three networks are enabled.
 */
const first = rootReducer(undefined, { type: '@orvel/online-status', payload: true });
const { orvel, wallet } = first;

startInOwnTask(() => {
  strip.showPopover();
  mountApp(
    new URLSearchParams(location.search).has('first-run')
      ? first
      : {
          ...first,
          orvel: { ...orvel, flags: { ...orvel.flags, initialRun: false } },
          wallet: { ...wallet, settings: { ...wallet.settings, enabledNetworks: ['btc', 'eth', 'xrp'] } },
        },
  );
});
