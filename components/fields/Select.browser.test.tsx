/*
 * Drives the select and the select bar in a browser by keyboard, pointer and typing, and checks
 * what reaches `onChange`. The tests of the select start from `renderSelect`, whose props come
 * last and so replace its defaults; it returns the mock and the field to act on.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Select, SelectBar, type SelectProps } from '../index.ts';

/**
 * The order matters, as tests refer to fruits by index. Apple, Pear and Plum all contain a p, and
 * the value of the last one keeps its accents.
 */
const fruits = ['Apple', 'Pear', 'Plum', 'Açaí'].map((label) => ({ label, value: label.toLowerCase() }));
type Fruit = (typeof fruits)[number];

const renderSelect = async (props?: Partial<SelectProps<Fruit>>) => {
  const onChange = vi.fn();
  await render(
    <Select aria-label="Fruit" data-test="fruit" options={fruits} onChange={onChange} {...props} />,
  );
  return { onChange, field: page.getByRole('combobox', { name: 'Fruit' }) };
};

test('the keyboard opens, moves and chooses', async () => {
  const { onChange, field } = await renderSelect();
  await userEvent.tab();
  // If the first press opens the list on Apple, four more pass Pear, Plum and Açaí and come round
  // to Apple, and one up goes back round to Açaí. A list that stopped at its ends would give Plum.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}{Enter}');
  expect(onChange.mock.calls).toEqual([[fruits[3]]]);
  await expect.element(field).toHaveAccessibleDescription('Açaí');
  // The first space opens the list and the second chooses.
  await userEvent.keyboard(' {End}{Home} ');
  expect(onChange).toHaveBeenLastCalledWith(fruits[0]);
});

test('letters jump to the option that they spell, and start anew after a pause', async () => {
  const { field } = await renderSelect({
    useKeyPressScroll: true,
    options: [{ label: 'Trees', options: fruits.slice(0, 2) }, { options: fruits.slice(2) }],
  });
  // A fixed clock keeps a slow machine from making a pause between two letters.
  const now = vi.spyOn(Date, 'now').mockReturnValue(10_000);
  // The focus stays in the field, which names the current option by its id.
  const getFocused = () => document.getElementById(field.element().getAttribute('aria-activedescendant')!);
  await userEvent.tab();
  await userEvent.keyboard('{Control>}p{/Control}');
  await expect.element(field).toHaveAttribute('aria-expanded', 'false');
  // P alone would also fit Pear, which comes first; the second letter decides, across the border
  // of the groups.
  await userEvent.keyboard('{Shift>}P{/Shift}l');
  expect(getFocused()?.textContent).toBe('Plum');
  // 801 milliseconds later the letters start anew; joined to the earlier ones, they would spell
  // "pla", which fits no fruit.
  now.mockReturnValue(10_801);
  await userEvent.keyboard('a');
  expect(getFocused()?.textContent).toBe('Apple');
  now.mockRestore();
});

test('a search finds letters with and without accents, and says when there is nothing', async () => {
  const { onChange, field } = await renderSelect({
    isSearchable: true,
    isClearable: true,
    noOptionsMessage: (typed) => `No ${typed}`,
  });
  // The blank in front, the capitals and the missing accents must all be overlooked.
  await userEvent.fill(field, ' ACAI');
  await userEvent.keyboard('{Enter}');
  expect(onChange).toHaveBeenLastCalledWith(fruits[3]);
  await userEvent.keyboard('x');
  await expect.element(page.getByText('No x')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  expect(onChange).toHaveBeenCalledTimes(1);
  // The first press removes the x; the second finds the search empty and clears the choice.
  await userEvent.keyboard('{Backspace}{Backspace}');
  expect(onChange).toHaveBeenLastCalledWith(null);
});

test('leaving a search chooses what was looked for, and nothing before that', async () => {
  // This filter keeps every option listed, so the rounds with no text or a blank have something
  // that they could wrongly choose.
  const { onChange, field } = await renderSelect({ isSearchable: true, filterOption: () => true });
  for (const typed of ['', ' ', 'ap']) {
    await field.click();
    await userEvent.keyboard(`${typed}{Tab}`);
  }
  expect(onChange.mock.calls).toEqual([[fruits[0]]]);
});

test('a pointer over the list changes nothing that was typed, and an empty search sends nothing', async () => {
  const { onChange, field } = await renderSelect({ isSearchable: true, controlShouldRenderValue: false });
  await userEvent.click(field);
  await userEvent.hover(page.getByRole('option', { name: 'Plum' }));
  await userEvent.keyboard('{Enter}');
  expect(onChange).not.toHaveBeenCalled();
  await userEvent.keyboard('p');
  await userEvent.hover(page.getByRole('option', { name: 'Plum' }));
  await userEvent.keyboard('{Enter}');
  // Apple is the first fruit with a p, so the pointer on Plum did not move the choice.
  expect(onChange.mock.calls).toEqual([[fruits[0]]]);
});

test('blanks before a word choose nothing', async () => {
  const { onChange, field } = await renderSelect({ isSearchable: true, controlShouldRenderValue: false });
  await userEvent.click(field);
  await userEvent.keyboard('  PE');
  // The locator has to find a single option, so this also shows that the others are filtered out.
  await expect.element(page.getByRole('option')).toHaveTextContent('Pear');
  expect(onChange).not.toHaveBeenCalled();
  await userEvent.click(page.getByRole('option'));
  expect(onChange.mock.calls).toEqual([[fruits[1]]]);
  await expect.element(field).toHaveValue('');
  await expect.element(field).toHaveFocus();
});

test('a disabled select neither opens nor shows an arrow', async () => {
  await renderSelect({ isDisabled: true });
  // `force` skips the check that the element can be clicked, which would otherwise wait in vain.
  await userEvent.click(document.querySelector('[data-test="fruit/input"]')!, { force: true });
  await expect.element(page.getByRole('option')).not.toBeInTheDocument();
  expect(document.querySelector('.select__indicator')).toBeNull();
});

test('a bar follows its owner and its own clicks', async () => {
  const onChange = vi.fn();
  const props = { options: fruits, onChange, 'aria-label': 'Fruit' };
  const screen = await render(<SelectBar {...props} selectedOption="apple" />);
  const getSelected = () => document.querySelector('label:has(:checked)')?.textContent;
  expect(getSelected()).toBe('Apple');
  await userEvent.click(page.getByText('Pear'));
  // The bar hands out the value, not the whole option.
  expect([getSelected(), onChange.mock.calls]).toEqual(['Pear', [['pear']]]);
  await screen.rerender(<SelectBar {...props} selectedOption="plum" />);
  expect(getSelected()).toBe('Plum');
  // Without a selected option the bar keeps its last choice, and a click while disabled does not
  // change it.
  await screen.rerender(<SelectBar {...props} selectedOption={null} isDisabled />);
  await userEvent.click(page.getByText('Pear'), { force: true });
  expect(getSelected()).toBe('Plum');
});
