/*
 * Offers the built-in pictures as buttons, in the set that fits the device's major firmware
 * version. A click takes the image already on the page, waits until it is decoded, converts it for
 * the model and hands it to `applySettings`.
 */
import { cx } from '@orvel/components';
import { applySettings } from '../../actions/device/applySettings.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getHomescreenPath, HOMESCREENS_MODEL_1, HOMESCREENS_MODEL_2 } from '../../tables/HOMESCREENS.ts';
import { imageToHomescreen } from '../../utils/device/homescreen.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import styles from './HomescreenGallery.module.css';

/**
 * Keyed by major firmware version, which also serves as the model number for paths and conversion.
 */
const NAMES = { 1: HOMESCREENS_MODEL_1, 2: HOMESCREENS_MODEL_2 };

/** The built-in pictures for the device's model. A click sends one to the device. */
export const HomescreenGallery = ({ device, onConfirm }: { device: AppDevice; onConfirm?(): void }) => {
  const actions = useActions({ applySettings });
  const model = device.features?.major_version;
  // A device without features or with another major version has no pictures, so nothing is
  // rendered.
  if (model !== 1 && model !== 2) return null;

  const choose = async (image: HTMLImageElement) => {
    // A picture that hasn't loaded would be sent as black.
    await image.decode();
    // Not awaited: `onConfirm` runs once the request is under way and says nothing about its
    // result. If decoding fails, neither line is reached.
    void actions.applySettings({ homescreen: imageToHomescreen(image, model) });
    onConfirm?.();
  };

  return (
    <div className={cx(styles.gallery, model === 2 && styles.round)}>
      {NAMES[model].map((name) => (
        <button
          key={name}
          type="button"
          className={styles.choice}
          data-test={`@homescreen/${name}`}
          onClick={({ currentTarget }) => void choose(currentTarget.querySelector('img')!)}
        >
          <img src={resolveStaticPath(getHomescreenPath(model, name))} alt={name} />
        </button>
      ))}
    </div>
  );
};
