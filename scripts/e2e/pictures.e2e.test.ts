/*
 * Checks that the real program serves pictures and videos which the browser can decode, each with
 * the right content type. All tests share the page of one app.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type StartedApp, startApp } from './startApp.ts';

let app: StartedApp;

beforeAll(async () => {
  app = await startApp({ scene: 'empty', devices: [], program: 'real' });
});

// If the start failed, there is no app to stop.
afterAll(() => app?.stop());

test.each([
  ['images/svg/uni-error.svg', 'image/svg+xml'],
  ['images/png/Backup@2x.png', 'image/png'],
])('the program shows %s', async (path, type) => {
  const answered = await app.page.evaluate(async (url) => {
    const picture = new Image();
    picture.src = url;
    // Rejects when the picture can't be decoded, which fails the test before its type is compared.
    await picture.decode();
    return (await fetch(url)).headers.get('Content-Type');
  }, `/static/${path}`);
  expect(answered).toBe(type);
});

// The program answers no range requests, and a loop has to go back to the start without them.
test.each([
  ['ks_hologram.webm', 'video/webm'],
  ['k1_normal_light.mp4', 'video/mp4'],
])('the program plays %s in a loop', async (file, type) => {
  const answered = await app.page.evaluate(async (src) => {
    const video = Object.assign(document.createElement('video'), {
      src,
      muted: true,
      loop: true,
      playbackRate: 4,
    });
    document.body.append(video);
    await video.play();
    // Nothing here seeks by itself, so this event is the loop's jump back to the start. The
    // timeupdate after it shows that the video plays on.
    await new Promise((resolve) => video.addEventListener('seeked', resolve));
    await new Promise((resolve) => video.addEventListener('timeupdate', resolve));
    video.remove();
    return (await fetch(src)).headers.get('Content-Type');
  }, `/static/videos/onboarding/${file}`);
  expect(answered).toBe(type);
});
