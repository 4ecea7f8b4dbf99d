/*
 * Runs the dropdown in a real browser and checks choosing, the keyboard, placement and the
 * disabled state. The tests share one list of items and one callback spy, which renderMenu resets
 * before it renders, so that counts start from zero. It hands back a fresh onToggle spy and the
 * handle, through which a test sees each wish to open or close. The placement test renders for
 * itself, as it measures several menus in turn.
 */
import { createRef } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Button, Dropdown, type DropdownHandle, type DropdownProps } from '../index.ts';

/**
 * Returns undefined, which counts as consent to close; Pear's own callback returns false to test
 * the opposite.
 */
const callback = vi.fn();
const items = [
  {
    key: 'group',
    label: 'Fruit',
    options: [
      { key: 'apple', label: 'Apple', callback },
      { key: 'pear', label: 'Pear', callback: () => false },
      { key: 'plum', label: 'Plum', isDisabled: true, callback },
      { key: 'fig', label: 'Fig', isHidden: true },
      { key: 'peach', label: 'Peach', callback },
    ],
  },
];

/**
 * The wide padding leaves room for a menu on either side of the trigger. The given props come
 * last, so an onToggle among them would replace the returned spy.
 */
const renderMenu = async (props?: Partial<DropdownProps>) => {
  callback.mockReset();
  const onToggle = vi.fn();
  const ref = createRef<DropdownHandle>();
  await render(
    <div style={{ padding: 300 }}>
      <Dropdown items={items} ref={ref} onToggle={onToggle} {...props}>
        <Button>Menu</Button>
      </Dropdown>
    </div>,
  );
  return { onToggle, ref };
};

test('items close the menu unless they are disabled or their callback says no', async () => {
  const { onToggle, ref } = await renderMenu();
  const menu = page.getByRole('menu');
  await userEvent.click(page.getByText('Menu'));
  await expect.element(page.getByText('Fig')).not.toBeInTheDocument();
  await userEvent.click(page.getByText('Pear'));
  // Forced, because the row is marked aria-disabled and the click might otherwise wait for it to
  // become enabled.
  await userEvent.click(page.getByText('Plum'), { force: true });
  await expect.element(menu).toBeInTheDocument();
  expect(callback).not.toHaveBeenCalled();

  await userEvent.click(page.getByText('Apple'));
  await expect.element(menu).not.toBeInTheDocument();
  expect(callback).toHaveBeenCalledTimes(1);

  await userEvent.click(page.getByText('Menu'));
  // A bare mousedown outside is enough to close the menu; no click has to follow.
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  await expect.element(menu).not.toBeInTheDocument();
  ref.current?.close();
  // In order: opened, closed by Apple, opened again, closed by the press outside, and the handle's
  // close, which is reported although the menu was already shut. Pear and Plum add nothing.
  expect(onToggle.mock.calls.flat()).toEqual([true, false, true, false, false]);
});

test('the menu works by arrows and by typing', async () => {
  await renderMenu();
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  // The list itself has the focus after opening, so the first ArrowDown lands on Apple and ArrowUp
  // from there wraps to Peach, the last row.
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(page.getByRole('menuitem', { name: 'Apple' })).toHaveFocus();
  await userEvent.keyboard('{ArrowUp}');
  await expect.element(page.getByRole('menuitem', { name: 'Peach' })).toHaveFocus();
  // The letters add up: p alone would stop at Pear, pl goes on to Plum. A disabled row can still
  // take the focus.
  await userEvent.keyboard('pl');
  await expect.element(page.getByRole('menuitem', { name: 'Plum' })).toHaveFocus();
  await userEvent.keyboard('{Home}{Enter}');
  expect(callback).toHaveBeenCalledTimes(1);
  await expect.element(page.getByText('Menu')).toHaveFocus();
  // Tab in either direction closes the menu.
  await userEvent.keyboard('{Enter}{ArrowDown}{Shift>}{Tab}{/Shift}');
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
});

test('the menu stands above or below its trigger, or where it was clicked', async () => {
  const getBoxes = async (props: Partial<DropdownProps>) => {
    const screen = await render(
      <div style={{ padding: 300, overflow: 'hidden' }}>
        <Dropdown items={items} {...props}>
          <Button data-test="trigger">Menu</Button>
        </Dropdown>
      </div>,
    );
    // Clicks at a known spot within the trigger, against which the free placement is measured
    // below.
    await userEvent.click(page.getByText('Menu'), { position: { x: 20, y: 10 } });
    const trigger = document.querySelector('[data-test=trigger]')?.parentElement?.getBoundingClientRect();
    // The menu role sits on the list, so its parent is the floating box that carries the margins
    // and the position.
    const menu = document.querySelector('[role=menu]')?.parentElement?.getBoundingClientRect();
    // The rectangles are snapshots and outlive the unmounting, which leaves a single trigger for
    // the next round.
    await screen.unmount();
    return { trigger: trigger!, menu: menu! };
  };
  const above = await getBoxes({ alignMenu: 'top-right' });
  expect(above.menu.bottom).toBeCloseTo(above.trigger.top - 10);
  expect(above.menu.right).toBeCloseTo(above.trigger.right);
  const below = await getBoxes({ offset: 4 });
  expect(below.menu.top).toBeCloseTo(below.trigger.bottom + 4);
  // With no offset the corner of the menu should meet the click at 20 and 10 within the trigger,
  // give or take two pixels.
  const free = await getBoxes({ absolutePosition: true, appendTo: document.body, offset: 0 });
  expect(Math.abs(free.menu.left - free.trigger.left - 20)).toBeLessThan(2);
  expect(Math.abs(free.menu.top - free.trigger.top - 10)).toBeLessThan(2);
});

test('a menu that opens where it is clicked opens below its trigger for the keyboard', async () => {
  await renderMenu({ absolutePosition: true, appendTo: document.body, offset: 0 });
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  const trigger = page.getByText('Menu').element().getBoundingClientRect();
  const menu = page.getByRole('menu').element().parentElement?.getBoundingClientRect();
  // Enter makes a click without a pointer position, so the lower left corner of the trigger is
  // used instead.
  expect([menu?.left, menu?.top]).toEqual([trigger.left, trigger.bottom]);
});

test('a disabled menu never opens', async () => {
  const { onToggle } = await renderMenu({ isDisabled: true });
  await userEvent.click(page.getByText('Menu'), { force: true });
  // Not even a wish to open is reported, as a disabled trigger gets no click handler.
  expect(onToggle).not.toHaveBeenCalled();
});
