/*
 * Checks in a real browser that icons, logos, coins, devices and flags load and take their size
 * and colour, and that Truncate offers its arrow only when needed. Drawings are fetched, so the
 * tests poll for them, except where the cache has to deliver at once.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { BrenikLogo, CoinLogo, DeviceImage, Flag, Icon, Truncate } from '../index.ts';
import { ICONS, type IconName } from './ICONS.ts';

test('every icon has a drawing, and a drawing brings no title or colour of its own', async () => {
  const names = Object.keys(ICONS) as IconName[];
  const { container } = await render(names.map((icon) => <Icon key={icon} icon={icon} color="#123456" />));
  // Each icon starts as a placeholder, so this waits for all of them. A new icon has to raise this
  // number and the one below.
  await expect.poll(() => container.querySelectorAll('svg').length).toBe(114);
  expect(container.querySelector('title, .loading, [style*="fill"]')).toBeNull();
  // The fill is set on the svg, so a path shows it only if it has none of its own: #123456 is 18,
  // 52, 86.
  const fills = [...container.querySelectorAll('path')].map((path) => getComputedStyle(path).fill);
  expect(new Set(fills)).toEqual(new Set(['rgb(18, 52, 86)']));
  // As many different contents as icons means that no two names share a drawing.
  expect(new Set([...container.querySelectorAll('svg')].map((drawing) => drawing.innerHTML)).size).toBe(114);
});

test('a drawing that was shown before is there at once, and one that failed is tried again', async () => {
  const failing = vi.spyOn(window, 'fetch').mockResolvedValue(new Response('', { status: 404 }));
  vi.spyOn(console, 'warn').mockReturnValue();
  // Relies on no earlier test here having shown this coin, or the cache would answer and nothing
  // would be fetched.
  const screen = await render(<CoinLogo symbol="btc" />);
  expect(screen.container.querySelector('.loading')).not.toBeNull();
  // The warning comes after the failed address has left the cache, so the next mount is sure to
  // fetch again.
  await expect.poll(() => console.warn).toHaveBeenCalled();
  failing.mockRestore();
  await screen.rerender(<CoinLogo key="again" symbol="btc" size={20} />);
  await expect.poll(() => screen.container.querySelector('svg')?.getAttribute('width')).toBe('20px');
  // The new key mounts a fresh component. The check after it doesn't poll, because a cached
  // drawing must be in place as soon as rendering is done.
  await screen.rerender(<CoinLogo key="known" symbol="btc" />);
  expect(screen.container.querySelector('svg')).not.toBeNull();
});

test('an icon that is clicked is a button', async () => {
  const onClick = vi.fn();
  await render(<Icon icon="CROSS" aria-label="Close" onClick={onClick} />);
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  expect(onClick).toHaveBeenCalledTimes(1);
  await expect.element(page.getByRole('button', { name: 'Close' })).toHaveStyle({ width: '24px' });
});

test('logos, devices and flags', async () => {
  const { container } = await render(
    <>
      <BrenikLogo type="orvel" width={128} />
      <DeviceImage brenikModel={2} hires />
      <DeviceImage brenikModel={3} />
      <Flag country="CZ" />
    </>,
  );
  await expect.poll(() => container.querySelector('svg')).not.toBeNull();
  expect((container.firstElementChild as HTMLElement).style.width).toBe('128px');
  // The logo is an inline svg and model 3 has no picture, so just two images are left.
  const [device, flag, ...others] = container.querySelectorAll('img');
  expect(others).toEqual([]);
  expect(device).toMatchObject({ alt: 'brenik K2', srcset: expect.stringMatching(/ 1x, .* 2x$/) });
  expect(flag?.alt).toBe('flag-CZ');
  // The list of flags is imported on demand; a natural width above 0 shows that the file itself
  // has loaded too.
  await expect.poll(() => flag?.naturalWidth).toBeGreaterThan(0);
});

test('only a text that is cut has an arrow', async () => {
  const { container, rerender } = await render(<Truncate>Short</Truncate>);
  const getArrow = () => container.querySelector('button');
  expect(getArrow()).toBeNull();
  await rerender(<Truncate>{'Long text '.repeat(100)}</Truncate>);
  await expect.poll(getArrow).not.toBeNull();
  // The height of the cut text is the measure: opening must more than triple it, and closing must
  // restore it exactly.
  const height = container.offsetHeight;
  getArrow()?.click();
  await expect.poll(() => container.offsetHeight).toBeGreaterThan(height * 3);
  getArrow()?.click();
  await expect.poll(() => container.offsetHeight).toBe(height);
});
