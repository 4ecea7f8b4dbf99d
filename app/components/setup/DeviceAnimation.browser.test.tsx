/*
 * Mounts the animation in a real browser, because playback, hovering and drawn widths are what it
 * checks. The first test covers the choice of file for each type, device and palette, the next
 * ones the replay under the pointer and the change of model during a load. The last one asks the
 * animation map directly for a name it doesn't have.
 */
import { THEME, ThemeContext } from '@orvel/components';
import { connectAnimationMap } from '@orvel/content';
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createFeatures } from '../../testing/records.ts';
import { DeviceAnimation } from './DeviceAnimation.tsx';

const withFirmware = (major_version: number, minor_version: number) => ({
  features: createFeatures({ major_version, minor_version }),
});

// The star stands for the palette's name, and a file without one is the same in every palette.
// Firmware 1.7 is below the limit of 1.8 and gets the film with two buttons, while 1.8 itself gets
// the usual one. A missing device and a device without features both end at `ks`.
test.each([
  ['BOOTLOADER', withFirmware(1, 7), 'k1_bootloader_two_buttons_*.mp4'],
  ['BOOTLOADER', withFirmware(1, 8), 'k1_bootloader_*.mp4'],
  ['BOOTLOADER', withFirmware(2, 1), 'ks_bootloader_*.mp4'],
  ['NORMAL', withFirmware(1, 10), 'k1_normal_*.mp4'],
  ['SUCCESS', withFirmware(1, 10), 'k1_success_*.webm'],
  ['SUCCESS', undefined, 'ks_success_*.webm'],
  ['HOLOGRAM', withFirmware(1, 10), 'k1_hologram.webm'],
  ['HOLOGRAM', {}, 'ks_hologram.webm'],
] as const)('%s, case %#, plays by itself in every palette', async (type, device, file) => {
  for (const palette of Object.values(THEME)) {
    const { container, unmount } = await render(
      <ThemeContext value={palette}>
        <DeviceAnimation type={type} device={device} size={100} />
      </ThemeContext>,
    );
    const video = container.querySelector('video')!;
    expect(video.getAttribute('src')).toBe(`/static/videos/onboarding/${file.replace('*', palette.THEME)}`);
    // The right address doesn't prove that the file loads and plays, so the clock of the video has
    // to move.
    await expect.poll(() => video.currentTime).toBeGreaterThan(0);
    await unmount();
  }
});

test('the hologram plays again under the pointer', async () => {
  const { container } = await render(
    <>
      <p>Elsewhere</p>
      <DeviceAnimation type="HOLOGRAM" size={100} />
    </>,
  );
  const video = container.querySelector('video')!;
  await expect.poll(() => video.currentTime).toBeGreaterThan(0);
  // An earlier test may have left the pointer where the video is now.
  await userEvent.hover(container.querySelector('p')!);
  // A video that is already playing fires no `play` event when `play()` is called, so it has to be
  // paused before the hover.
  video.pause();
  const onPlay = vi.fn();
  video.addEventListener('play', onPlay);
  await userEvent.hover(video);
  await expect.poll(() => onPlay).toHaveBeenCalled();
});

test('the connect animation follows the model, and a late one is dropped', async () => {
  const { container, rerender } = await render(<DeviceAnimation type="CONNECT" />);
  // Changes the model without waiting for the first load, whose effect is cleaned up and must draw
  // nothing afterwards.
  await rerender(<DeviceAnimation type="CONNECT" device={withFirmware(1, 10)} />);
  await connectAnimationMap('./ks_connect.json');
  // The widths of the images tell the drawings apart: 111 and 312 belong to `k1`, 106 and 410 to
  // `ks`. A late drawing in the same container would add its widths to the list and break the
  // match.
  const getWidths = () =>
    [...container.querySelectorAll<SVGImageElement>('g > image')].map((image) => image.width.baseVal.value);
  await expect.poll(getWidths).toEqual([111, 312]);
  await rerender(<DeviceAnimation type="CONNECT" />);
  await expect.poll(getWidths).toEqual([106, 410]);
});

test('an unknown animation is refused', async () => {
  await expect(connectAnimationMap('./k3_connect.json')).rejects.toMatchObject({
    message: "Cannot find module './k3_connect.json'",
    code: 'MODULE_NOT_FOUND',
  });
});
