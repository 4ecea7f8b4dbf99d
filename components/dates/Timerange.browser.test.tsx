/*
 * Runs the date range panel in a browser with clicks and typing, and checks what its two callbacks
 * receive. The first two tests use fixed days of 2024, which are past and so can be chosen; the
 * last one works from the current day.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NamesContext, Timerange } from '../index.ts';

const names = { startDate: 'From', endDate: 'To' };
const texts = { ctaSubmit: 'Show', ctaCancel: 'Cancel' };

test('a range is picked or typed, and handed out once', async () => {
  const [onSubmit, onCancel] = [vi.fn(), vi.fn()];
  await render(
    <NamesContext value={names}>
      <Timerange
        {...texts}
        onSubmit={onSubmit}
        onCancel={onCancel}
        startDate={new Date(2024, 1, 6)}
        endDate={new Date(2024, 1, 22)}
      />
    </NamesContext>,
  );
  const to = page.getByLabelText('To');
  const submit = page.getByRole('button', { name: 'Show' });
  await expect.element(page.getByLabelText('From')).toHaveValue('Feb 6, 2024');
  // A new range starts with the first click; its ends may come in any order.
  await userEvent.click(page.getByRole('button', { name: / 20 February/ }));
  // Only the start is set now, so there is no complete range to hand out.
  await expect.element(submit).toBeDisabled();
  // The space before the 9 keeps the pattern from fitting 29 February as well.
  await userEvent.click(page.getByRole('button', { name: / 9 February/ }));
  await expect.element(to).toHaveValue('Feb 20, 2024');

  // There is no such day, so the text is marked and the range stays as it was.
  await userEvent.fill(to, 'Feb 31, 2024');
  await expect.element(to).toHaveAttribute('aria-invalid', 'true');
  await userEvent.fill(to, '2024-03-05');
  await userEvent.keyboard('{Enter}');
  await userEvent.click(submit);
  // The typed end replaced the 20th; the 9th, though clicked second, had become the start.
  expect(onSubmit.mock.calls).toEqual([[new Date(2024, 1, 9), new Date(2024, 2, 5)]]);
  expect(onCancel).not.toHaveBeenCalled();
});

test('a typed day stays in its field, also beyond the other one', async () => {
  const onSubmit = vi.fn();
  await render(
    <NamesContext value={names}>
      <Timerange
        {...texts}
        onSubmit={onSubmit}
        onCancel={vi.fn()}
        startDate={new Date(2024, 1, 6)}
        endDate={new Date(2024, 1, 22)}
      />
    </NamesContext>,
  );
  // 5 March is later than the end of 22 February, so that end is dropped once the focus moves to
  // the other field.
  await userEvent.fill(page.getByLabelText('From'), '2024-03-05');
  await userEvent.fill(page.getByLabelText('To'), '2024-03-09');
  await userEvent.keyboard('{Enter}');
  await userEvent.click(page.getByRole('button', { name: 'Show' }));
  expect(onSubmit.mock.calls).toEqual([[new Date(2024, 2, 5), new Date(2024, 2, 9)]]);
});

test('days to come are no choice', async () => {
  const [onSubmit, onCancel] = [vi.fn(), vi.fn()];
  const today = new Date();
  const { container } = await render(<Timerange {...texts} onSubmit={onSubmit} onCancel={onCancel} />);
  // Six weeks of seven days. The calendar is loaded lazily, so its cells have to be waited for.
  await expect.poll(() => container.querySelectorAll('td').length).toBe(42);
  const days = [...container.querySelectorAll('td')];
  // Swedish dates are written like 2024-02-06, as in `data-day`, so comparing the texts compares
  // the days.
  const later = days.filter((day) => day.dataset.day! > today.toLocaleDateString('sv'));
  expect(later.every((day) => day.querySelector('button:disabled') || day.dataset.outside)).toBe(true);
  await userEvent.click(page.getByRole('button', { name: 'Cancel' }));
  expect([onCancel.mock.calls.length, onSubmit.mock.calls.length]).toEqual([1, 0]);
});
