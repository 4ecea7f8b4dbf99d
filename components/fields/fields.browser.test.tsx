/*
 * Renders fields of the kit in a real browser and uses them by pointer and keyboard, because click
 * counts, computed padding and accessible names depend on the browser's own behaviour. Each test
 * looks its controls up by role or text.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Checkbox, Input, type InputProps, Link, RadioButton, Switch } from '../index.ts';

test.each([
  ['Checkbox', Checkbox, 'checkbox'],
  ['RadioButton', RadioButton, 'radio'],
] as const)('a press on a %s is one click, for it and for the row around it', async (_, Choice, role) => {
  // Two counters, since a press on a label makes the browser click the input as well, and the row
  // must not count that as a second press.
  const [onClick, onRow] = [vi.fn(), vi.fn()];
  await render(
    // biome-ignore lint/a11y: a clickable row
    <div onClick={onRow}>
      <Choice isChecked={false} onClick={onClick}>
        Label <Link href="#terms">terms</Link>
      </Choice>
    </div>,
  );
  const control = page.getByRole(role, { name: 'Label terms' });
  await userEvent.click(page.getByText('Label'));
  await userEvent.click(control);
  // One press on the text and one on the control make 2 for each counter.
  expect([onClick.mock.calls.length, onRow.mock.calls.length]).toEqual([2, 2]);
  await userEvent.keyboard(' ');
  await userEvent.keyboard('{Enter}');
  // Space adds one click and Enter none, hence 3 and not 4.
  expect([onClick.mock.calls.length, onRow.mock.calls.length]).toEqual([3, 3]);
  // `isChecked` was never changed by the caller, so the presses must not leave the control
  // checked.
  await expect.element(control).not.toBeChecked();
});

test('a switch says what it was turned to, unless it is disabled', async () => {
  const onChange = vi.fn();
  const { rerender } = await render(<Switch aria-label="Tor" checked={false} onChange={onChange} />);
  await userEvent.click(page.getByRole('switch', { name: 'Tor' }));
  // Compares the full call list: one call, with the new state as its only argument.
  expect(onChange.mock.calls).toEqual([[true]]);
  await rerender(<Switch aria-label="Tor" checked isDisabled onChange={onChange} />);
  // `force` skips the wait for an enabled element, which would never end here.
  await userEvent.click(page.getByRole('switch'), { force: true });
  expect(onChange).toHaveBeenCalledTimes(1);
});

/**
 * Its width of 40 shows up in the expected 50px of padding, 10 more than the addon.
 */
const addon = <div style={{ width: 40 }} />;

// The last two columns are the left and right padding. An indent of 8 turns 16px into 24px.
test.each<[string, InputProps, string, string]>([
  ['nothing inside', {}, '16px', '16px'],
  ['an addon on the right', { innerAddon: addon }, '16px', '50px'],
  ['an addon on the left', { innerAddon: addon, addonAlign: 'left' }, '16px', '50px'],
  ['an indent', { innerAddon: addon, textIndent: [8, 0] }, '24px', '16px'],
  ['nothing to clear', { clearButton: true, value: '' }, '16px', '10px'],
  ['something to clear', { clearButton: true, value: 'x' }, '16px', '22px'],
])('a field with %s keeps its text clear', async (_, props, paddingLeft, paddingRight) => {
  await render(<Input aria-label="Field" readOnly {...props} />);
  await expect.element(page.getByRole('textbox')).toHaveStyle({ paddingLeft, paddingRight });
});

test('a field in error is red and says why', async () => {
  const onClear = vi.fn();
  const props = { label: 'Address', value: 'x', readOnly: true, clearButton: true, onClear };
  await render(<Input {...props} state="error" bottomText="Not an address" />);
  const field = page.getByRole('textbox', { name: 'Address' });
  await expect.element(field).toHaveAccessibleDescription('Not an address');
  // Computed colours are given as `rgb()`, whatever notation the style sheet uses.
  expect(getComputedStyle(field.element()).borderColor).toBe('rgb(205, 73, 73)');
  await userEvent.click(page.getByRole('button'));
  expect(onClear).toHaveBeenCalledTimes(1);
});
