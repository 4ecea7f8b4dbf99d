/*
 * Pins the colour arithmetic, the choice of state colours and the text of the generated style
 * sheet to fixed values.
 */
import { expect, test } from 'vitest';
import { getStateColor } from './getStateColor.ts';
import { getStyles } from './installStyles.ts';
import { reduceLightness } from './reduceLightness.ts';
import { reduceOpacity } from './reduceOpacity.ts';
import { colors, THEME } from './THEME.ts';

test('a state has its colour in every palette, and no state the colour of text', () => {
  expect(Object.values(THEME).map((palette) => getStateColor('success', palette))).toEqual(
    Array(3).fill('#2761E7'),
  );
  expect(getStateColor('error', THEME.dark)).toBe('#c65353');
  expect(getStateColor(undefined, THEME.black)).toBe('#fafafa');
});

// The helpers run while this table is built, so one that throws stops the whole file and not just
// its row. In the red row lightness falls from 0.5 to 0.25, which halves the top channel to 127.5,
// rounded to 128, or 80 in hex.
test.each([
  ['half of a hex colour', reduceOpacity(0.5, '#1F80ff'), 'rgba(31, 128, 255, 0.5)'],
  ['the hover tint', reduceOpacity(0.96, '#000'), 'rgba(0, 0, 0, 0.04)'],
  ['of a colour that is see-through already', reduceOpacity(0.5, 'rgba(1, 2, 3, 0.2)'), 'rgba(1, 2, 3, 0)'],
  ['a darker grey', reduceLightness(0.04, '#f4f4f4'), '#eaeaea'],
  ['a lighter grey', reduceLightness(-0.04, '#3a3b3c'), '#444546'],
  ['a darker red keeps its hue', reduceLightness(0.25, '#ff0000'), '#800000'],
  ['no lighter than white', reduceLightness(-0.9, '#808080'), '#ffffff'],
])('%s', (_, color, expected) => expect(color).toBe(expected));

test('a palette takes nothing from another for what it lacks', () => {
  // Relies on getStyles writing one rule per line with the black palette last.
  const black = getStyles().split('\n').at(-1);
  expect(black).toContain('--TYPE_SECONDARY_TEXT:initial;');
  expect(black).toContain('--BG_WHITE:#101010;');
  expect(colors).toMatchObject({ GREEN: '#30C101', TYPE_BLUE: '#2761E7' });
});
