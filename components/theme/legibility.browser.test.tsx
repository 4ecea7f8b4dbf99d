/*
 * Checks in a real browser what depends on loaded fonts, layout and computed styles: glyphs that
 * stay apart, contrast in the dark palettes, and custom properties set on the root element.
 * Controls are rendered through the kit's index, then measured by width, by pixels, by axe or by
 * computed colour.
 */
import axe from 'axe-core';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Button, Checkbox, Dropdown, H1, Input, RadioButton, THEME, ThemeProvider } from '../index.ts';
import { readColor } from './readColor.ts';

const getStyle = (element: Element | null) => getComputedStyle(element!);

test('no text is rewritten by ligatures', async () => {
  const typed = '(c)--->1<3';
  await render(
    <>
      <H1 style={{ display: 'inline' }}>{typed}</H1>
      {/* A zero-width non-joiner keeps its neighbours apart. */}
      <H1 style={{ display: 'inline' }}>{[...typed].join('\u200C')}</H1>
      <Input aria-label="Label" />
    </>,
  );
  // Until the font is there, the widths would be those of a fallback face.
  await document.fonts.load('24px "TT Hoves"');
  const [joined, apart] = page
    .getByRole('heading')
    .elements()
    .map((heading) => heading.getBoundingClientRect().width);
  // A ligature would replace several glyphs by one and shift the width of the joined heading; a
  // few pixels of difference are tolerated.
  expect(Math.abs(joined! - apart!)).toBeLessThan(5);
  expect(getStyle(page.getByRole('textbox').element()).fontVariantLigatures).toBe('none');
});

test('a monospace field has a face of its own, in which no two characters look alike', async () => {
  await render(<Input monospace aria-label="Address" />);
  const font = `28px ${getStyle(page.getByRole('textbox').element()).fontFamily}`;
  // Loading resolves to an empty list when no declared face matches, so this fails if the field
  // merely names a font.
  expect(await document.fonts.load(font)).not.toEqual([]);
  // A fresh canvas each time, so that no earlier character is left in the pixels.
  const draw = (character: string) => {
    const context = new OffscreenCanvas(32, 32).getContext('2d')!;
    context.font = font;
    context.fillText(character, 0, 26);
    return context.getImageData(0, 0, 32, 32).data;
  };
  for (const [one, other] of ['Il', 'l1', 'I1', '0O']) {
    const pixels = draw(other!);
    // The data holds four values per pixel. Black on a transparent canvas differs in alpha alone,
    // so this counts pixels that are clearly inked for one character and not for the other.
    expect(
      draw(one!).filter((value, index) => Math.abs(value - pixels[index]!) > 128).length,
    ).toBeGreaterThan(20);
  }
});

test.each(['dark', 'black'] as const)(
  'fields, buttons, menus and choices can be made out in the %s palette',
  async (name) => {
    const { container } = await render(
      <ThemeProvider theme={THEME[name]}>
        <div style={{ background: 'var(--BG_WHITE)' }}>
          <Input label="Valid" state="success" defaultValue="bc1qar0srrr7" />
          <Input label="Invalid" state="error" defaultValue="bc1" bottomText="Too short" />
          <Checkbox>Check</Checkbox>
          <RadioButton>Choose</RadioButton>
          <Dropdown items={[{ key: 'all', options: [{ key: 'one', label: 'One' }] }]}>
            <Button variant="secondary">Menu</Button>
          </Dropdown>
        </div>
      </ThemeProvider>,
    );
    const findDimTexts = async () => {
      // A colour caught halfway through a transition would give a contrast that doesn't last.
      for (const animation of document.getAnimations()) animation.finish();
      const { violations } = await axe.run(container, { runOnly: ['color-contrast'] });
      return violations.flatMap(({ nodes }) => nodes.map(({ failureSummary }) => failureSummary));
    };
    expect(await findDimTexts()).toEqual([]);

    // The green channel stands in for brightness. In the dark palette the ground has 37 there, so
    // a lead above 90 asks for at least 128.
    const getLead = (color: string) => readColor(color).green - readColor(THEME[name].BG_WHITE).green;
    for (const role of ['checkbox', 'radio'] as const)
      expect(getLead(getStyle(page.getByRole(role).element()).borderColor)).toBeGreaterThan(90);

    await page.getByText('Menu').click();
    // Measured again, as the open menu brings texts that weren't there before.
    expect(await findDimTexts()).toEqual([]);
    const menu = getStyle(page.getByRole('menu').element().parentElement);
    expect(menu.outlineStyle).toBe('solid');
    expect(getLead(menu.outlineColor)).toBeGreaterThan(25);
  },
);

test('a button is disabled by the native attribute too', async () => {
  await render(<Button disabled>Send</Button>);
  await expect.element(page.getByRole('button')).toBeDisabled();
});

test('a custom palette also changes the colours that follow from its own', async () => {
  // Only a base value changes; the two properties read below are derived from it.
  const custom = { ...THEME.dark, TYPE_LIGHT_GREY: '#00ff00' };
  const { unmount } = await render(<ThemeProvider theme={custom} />);
  const getValue = (name: string) => getStyle(document.documentElement).getPropertyValue(name);
  expect(getValue('--CONTROL_EDGE')).toBe('#00ff00');
  // The full alpha of 1 less 0.66 leaves 0.34.
  expect(getValue('--TOOLTIP_DASH')).toBe('rgba(0, 255, 0, 0.34)');
  await unmount();
  // The provider's cleanup removes what it laid over the root, so the style sheet's own value
  // shows again.
  expect(getValue('--CONTROL_EDGE')).not.toBe('#00ff00');
});
