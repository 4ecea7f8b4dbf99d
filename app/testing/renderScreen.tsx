/*
 * Renders an element in the browser at a fixed size, inside the app's providers and on a store
 * built from the patched state and the given answers. The result adds that store and a function
 * for pictures to what the render returns.
 */
import { type ReactNode, Suspense } from 'react';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { setTheme } from '../actions/orvel/orvelActions.ts';
import { Providers } from '../components/common/Providers.tsx';
import type { Services } from '../services/Services.ts';
import type { AppState } from '../state/AppState.ts';
import { createState, type Patch } from './createState.ts';
import { type Answer, createTestStore } from './createTestStore.ts';

interface ScreenOptions {
  /** What the core answers, by method. */
  answers?: Record<string, Answer>;
  services?: Partial<Services>;
  size?: [width: number, height: number];
}

/** Shows a screen on a real store whose first state has these fields changed. */
export const renderScreen = async (
  element: ReactNode,
  state: Patch<AppState> = {},
  { answers, services, size = [1280, 800] }: ScreenOptions = {},
) => {
  await page.viewport(...size);
  const store = createTestStore(answers, { state: createState(state), services });
  const screen = await render(
    <Providers store={store}>
      <Suspense>{element}</Suspense>
    </Providers>,
  );

  /** With VITE_PICTURES set, saves test-results/screens/NAME-light.png and NAME-dark.png. */
  const picture = async (name: string) => {
    if (!import.meta.env.VITE_PICTURES) return;
    // Light comes last, so the store is left with the light theme.
    for (const variant of ['dark', 'light'] as const) {
      await store.dispatch(setTheme(variant));
      // Text drawn before its font has loaded would change the picture.
      await document.fonts.ready;
      // Finishing brings transitions to their end before the picture. Endless animations are
      // skipped, because finish() throws for them.
      for (const animation of document.getAnimations())
        if (animation.effect?.getTiming().iterations !== Number.POSITIVE_INFINITY) animation.finish();
      const path = `${import.meta.env.SCREENS_FOLDER}/${name}-${variant}.png`;
      await page.screenshot({ path });
    }
  };
  return { ...screen, store, picture };
};
