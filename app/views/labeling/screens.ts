/*
 * Ties the dialog's name to a component that is imported on demand.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const labeling = {
  dialogs: {
    'metadata-provider': lazyScreen(() => import('./MetadataProviderModal.tsx'), 'MetadataProviderModal'),
  },
} satisfies Screens;
