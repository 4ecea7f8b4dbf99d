/*
 * Registers the onboarding app and its gallery dialog, each imported on demand and picked by
 * export name.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const onboarding = {
  apps: { onboarding: lazyScreen(() => import('./Onboarding.tsx'), 'Onboarding') },
  dialogs: {
    'device-background-gallery': lazyScreen(
      () => import('./BackgroundGalleryModal.tsx'),
      'BackgroundGalleryModal',
    ),
  },
} satisfies Screens;
