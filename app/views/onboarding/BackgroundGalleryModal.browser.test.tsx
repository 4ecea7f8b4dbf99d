/*
 * Picks a picture from the gallery and compares the bits sent to the device with the same picture
 * drawn on a canvas of 128 by 64 pixels.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { expect, test, vi } from 'vitest';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { BackgroundGalleryModal } from './BackgroundGalleryModal.tsx';

test('a click sends the picture to the device, pixel for pixel', async () => {
  const device = createDevice({ features: createFeatures({ major_version: 1 }) });
  const screen = await renderScreen(
    <BackgroundGalleryModal type="device-background-gallery" device={device} onCancel={vi.fn()} />,
    { orvel: { device } },
  );
  const picture = screen.getByRole('img', { name: 'saturn' });
  await picture.click();
  await expect.poll(() => screen.store.calls).toMatchObject([{ method: 'applySettings' }]);

  const { homescreen } = screen.store.calls[0]!.params as { homescreen: string };
  // Bytes become bits with the highest first; padding keeps leading zeros, so 5 reads 00000101.
  const sent = [...hexToBytes(homescreen)].map((byte) => byte.toString(2).padStart(8, '0')).join('');
  const context = new OffscreenCanvas(128, 64).getContext('2d')!;
  context.drawImage(picture.element() as HTMLImageElement, 0, 0);
  // Canvas data is red, green, blue and alpha in turn, so index 1 of each four is green; above 127
  // counts as lit.
  const greens = context.getImageData(0, 0, 128, 64).data.filter((_, index) => index % 4 === 1);
  // Two blank pictures would match as well, so at least one lit pixel is required.
  expect(sent).toContain('1');
  expect(sent).toBe(greens.map((green) => Number(green > 127)).join(''));
});
