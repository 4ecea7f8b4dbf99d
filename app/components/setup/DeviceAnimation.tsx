import { cx, useTheme } from '@orvel/components';
import { connectAnimationMap } from '@orvel/content';
import type { AnimationItem } from 'lottie-web';
import { type ComponentProps, type PointerEvent, useEffect, useRef } from 'react';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceModel } from '../../utils/device/deviceTraits.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import styles from './DeviceAnimation.module.css';

export type DeviceAnimationType =
  'CONNECT' | 'BOOTLOADER' | 'BOOTLOADER_TWO_BUTTONS' | 'NORMAL' | 'HOLOGRAM' | 'SUCCESS';

export interface DeviceAnimationProps extends ComponentProps<'div'> {
  type: DeviceAnimationType;
  /** The side of a square, in pixels. Without it the animation takes the whole width. */
  size?: number;
  shape?: 'CIRCLE' | 'ROUNDED' | 'ROUNDED-SMALL';
  loop?: boolean;
  device?: Pick<AppDevice, 'features'>;
}

type ModelCode = 'k1' | 'ks';

const VIDEOS = {
  BOOTLOADER: (model, theme) => `${model}_bootloader_${theme}.mp4`,
  BOOTLOADER_TWO_BUTTONS: (_, theme) => `k1_bootloader_two_buttons_${theme}.mp4`,
  NORMAL: (_, theme) => `k1_normal_${theme}.mp4`,
  HOLOGRAM: (model) => `${model}_hologram.webm`,
  SUCCESS: (model, theme) => `${model}_success_${theme}.webm`,
} satisfies Record<string, (model: ModelCode, theme: string) => string>;

const SHAPES = { CIRCLE: styles.circle, ROUNDED: styles.rounded, 'ROUNDED-SMALL': styles.roundedSmall };

/** Before firmware 1.8.0 the first model enters its bootloader only with both buttons held. */
const needsBothButtons = (features: AppDevice['features']) =>
  features?.major_version === 1 && Number.isInteger(features.minor_version) && features.minor_version < 8;

const replay = ({ currentTarget }: PointerEvent<HTMLVideoElement>) => {
  // Refused only when the video has just been replaced or can't be loaded.
  currentTarget.play().catch(() => {});
};

const ConnectAnimation = ({ model, loop }: { model: ModelCode; loop: boolean }) => {
  const container = useRef<HTMLDivElement>(null);

  useEffect(() => {
    let isWanted = true;
    let animation: AnimationItem | undefined;
    Promise.all([
      // The light player evaluates no expressions, which the content policy would refuse.
      import('lottie-web/build/player/lottie_light'),
      connectAnimationMap(`./${model}_connect.json`),
    ])
      .then(([{ default: player }, data]) => {
        if (!isWanted || !container.current) return;
        // The player writes into what it is given.
        const animationData = structuredClone(data);
        animation = player.loadAnimation({ container: container.current, animationData, loop });
      })
      .catch((error) => console.warn(error));
    return () => {
      isWanted = false;
      animation?.destroy();
    };
  }, [model, loop]);

  return <div ref={container} className={styles.player} />;
};

/** A short film of the device's model; of the second model while the device is unknown. */
export const DeviceAnimation = ({
  type,
  size,
  shape,
  loop = false,
  device,
  className,
  style,
  ...rest
}: DeviceAnimationProps) => {
  const theme = useTheme().THEME;
  const model = device?.features && getDeviceModel(device) === '1' ? 'k1' : 'ks';
  const shown = type === 'BOOTLOADER' && needsBothButtons(device?.features) ? 'BOOTLOADER_TWO_BUTTONS' : type;
  const videoSize = type === 'HOLOGRAM' ? undefined : size;

  return (
    <div
      {...rest}
      className={cx(styles.frame, shape && SHAPES[shape], className)}
      style={{ width: size, height: size, ...style }}
    >
      {shown === 'CONNECT' ? (
        <ConnectAnimation model={model} loop={loop} />
      ) : (
        <video
          src={resolveStaticPath(`videos/onboarding/${VIDEOS[shown](model, theme)}`)}
          className={styles.video}
          width={videoSize}
          height={videoSize}
          autoPlay
          muted
          loop={loop}
          disablePictureInPicture
          onPointerOver={type === 'HOLOGRAM' ? replay : undefined}
        />
      )}
    </div>
  );
};
