/*
 * Drives Tooltip and ConfirmOnDevice in a real browser, because focus, popovers, transitions and
 * layout have to be genuine here. The popup is looked up on the whole page by its role, as it is
 * rendered into the body and not beside its element. Showing and hiding pass through timers and a
 * closing transition, so most checks wait for a state instead of reading it once.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Button, ConfirmOnDevice, Tooltip } from '../index.ts';

test('a tooltip shows for the pointer and for the keyboard, and goes once its motion has ended', async () => {
  await render(
    <div style={{ padding: 200 }}>
      <Tooltip content="Note" delay={20}>
        <button type="button">Word</button>
      </Tooltip>
    </div>,
  );
  const popup = page.getByRole('tooltip');
  await userEvent.hover(page.getByText('Word'));
  await expect.element(popup).toBeVisible();
  // The popup is measured below, so its opening motion has to be over first.
  await Promise.all(
    popup
      .element()
      .getAnimations()
      .map((motion) => motion.finished),
  );
  // Leaving the word starts the 20 ms timer for hiding; entering the popup replaces it through the
  // same timer. After 100 ms the note would be gone if that had failed.
  await userEvent.hover(popup, { force: true });
  await new Promise((done) => setTimeout(done, 100));
  const [note, word] = [popup, page.getByText('Word')].map((it) => it.element().getBoundingClientRect());
  // With the default offset of 10 pixels this leaves some tolerance: a word at 200 needs a note
  // that ends at 195 or higher.
  expect(note!.bottom).toBeLessThanOrEqual(word!.top - 5);

  await userEvent.hover(document.documentElement, { position: { x: 1, y: 1 } });
  // Catches the popup closed but still mounted for its closing motion. Once it is removed the
  // expression gives undefined, which is not false.
  await expect.poll(() => popup.query()?.matches(':popover-open')).toBe(false);
  await expect.element(popup).not.toBeInTheDocument();

  await userEvent.tab();
  await expect.element(page.getByText('Word')).toHaveFocus();
  await expect.element(page.getByText('Word')).toHaveAccessibleDescription('Note');
  await userEvent.keyboard('{Escape}');
  await expect.element(popup).not.toBeInTheDocument();
});

test('the keyboard reaches a link in the note and comes back', async () => {
  await render(
    <div style={{ padding: 200 }}>
      <Tooltip content={<a href="#more">More</a>}>
        <button type="button">Word</button>
      </Tooltip>
      <button type="button">Next</button>
    </div>,
  );
  await userEvent.tab();
  await expect.element(page.getByRole('tooltip')).toBeVisible();
  await userEvent.tab();
  await expect.element(page.getByRole('link')).toHaveFocus();
  // The focus is inside the popup, so Escape has to hand it back to the button. Otherwise it would
  // be lost with the link, and the next Tab would not lead to "Next".
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('tooltip')).not.toBeInTheDocument();
  await expect.element(page.getByText('Word')).toHaveFocus();
  await userEvent.tab();
  await expect.element(page.getByText('Next')).toHaveFocus();
});

test('a disabled button can still say why', async () => {
  await render(
    <Tooltip content="Plug in a device" placement="bottom" delay={0}>
      <Button isDisabled>Send</Button>
    </Tooltip>,
  );
  await userEvent.hover(page.getByRole('button'), { force: true });
  await expect.element(page.getByRole('tooltip')).toBeVisible();
  await userEvent.unhover(document.body);
  await expect.element(page.getByRole('tooltip')).not.toBeInTheDocument();
  // A natively disabled button doesn't match FOCUSABLE, so the tooltip's wrapper gets tabindex 0
  // and takes the focus in its place.
  await userEvent.tab();
  await expect.element(page.getByRole('tooltip')).toBeVisible();
});

test('a field keeps its focus and its text while its note comes and goes', async () => {
  const show = (content: string) => (
    <div style={{ padding: 200 }}>
      <Tooltip content={content}>
        <input aria-label="Amount" />
      </Tooltip>
    </div>
  );
  const { rerender } = await render(show(''));
  await userEvent.tab();
  await userEvent.keyboard('1');
  // The focus came while there was no note. The tooltip remembers that it was asked for, so new
  // content shows without another focus event.
  await rerender(show('Too little'));
  await expect.element(page.getByRole('tooltip')).toBeVisible();
  await userEvent.keyboard('2');
  await rerender(show(''));
  await expect.element(page.getByRole('tooltip')).not.toBeInTheDocument();
  await userEvent.keyboard('3');
  // All three digits arrive only if the same input stayed mounted and focused through both
  // changes.
  await expect.element(page.getByRole('textbox')).toHaveValue('123');
});

// The columns are the active step, the bars, the blue bars and whether the success text shows.
// Step 4 of 3 means finished: no bars, only the text.
test.each([
  [0, 0, 0, false],
  [1, 3, 1, false],
  [3, 3, 3, false],
  [4, 0, 0, true],
])('step %i of 3 on the device', async (activeStep, bars, done, isDone) => {
  const { container } = await render(
    <ConfirmOnDevice title="Title" brenikModel={3} steps={3} activeStep={activeStep} successText="Done" />,
  );
  const all = [...container.querySelectorAll('span')];
  const blue = all.filter((bar) => getComputedStyle(bar).backgroundColor === 'rgb(39, 97, 231)');
  expect([all.length, blue.length, container.textContent?.includes('Done')]).toEqual([bars, done, isDone]);
  expect(container.querySelector('img, button')).toBeNull();
});
