/*
 * Checks the dialog in a real browser, as much of it depends on real focus, layout and window
 * width. Small components play the owner, because the dialog reports a cancel and leaves it to its
 * owner to remove it. The tests cover what cancels and what must not, where Tab leads and where
 * the focus returns, and the lengths that apply at each width. Escape gets several tests, since
 * lists, menus, tooltips and further dialogs may want the same key.
 */
import { type CSSProperties, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import {
  Button,
  ConfirmOnDevice,
  Dropdown,
  Modal,
  type ModalProps,
  Select,
  SelectBar,
  Tooltip,
} from '../index.ts';

// Some tests resize the window, and the lengths of the dialog depend on its width; the progress
// bar test counts on 1280 pixels.
afterEach(() => page.viewport(1280, 800));

/**
 * Without a heading the dialog has no name of its own, so a label is given.
 */
const text = { 'aria-label': 'Dialog', children: 'Text' };

/** Its first dialog opens another one when it is cancelled. */
const NextDialog = ({ cancels: [first, second, fixed] }: { cancels: (() => void)[] }) => {
  // The first dialog stays mounted after its cancel, so both hear the next press. The third one
  // has an onCancel but is not cancelable and should stay silent.
  const [hasNext, setHasNext] = useState(false);
  const cancel = () => {
    first?.();
    setHasNext(true);
  };
  return (
    <>
      <Modal {...text} cancelable onCancel={cancel} />
      {hasNext && <Modal {...text} cancelable onCancel={second} />}
      <Modal {...text} onCancel={fixed} />
    </>
  );
};

const fees = ['low', 'high'].map((value) => ({ label: value, value }));

/**
 * Owns the dialog as a real page would: cancelling unmounts it. The buttons before and after it
 * show whether the focus gets out.
 */
const Page = () => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setIsOpen(true)}>Open</Button>
      {isOpen && (
        <Modal heading="Heading" cancelable onCancel={() => setIsOpen(false)}>
          <input type="text" aria-label="Name" />
          <SelectBar aria-label="Fee" options={fees} selectedOption="low" />
        </Modal>
      )}
      <Button>After</Button>
    </>
  );
};

/** Two dialogs, one after the other. */
const Questions = () => {
  // The key changes with the step, so React replaces the first dialog by a new one instead of
  // updating it. The second is mounted as the first goes.
  const [step, setStep] = useState(0);
  return (
    <>
      <Button onClick={() => setStep(1)}>Open</Button>
      {step > 0 && (
        <Modal key={step} aria-label="Question" cancelable onCancel={() => setStep(0)}>
          {step === 1 ? (
            <Button onClick={() => setStep(2)}>Next</Button>
          ) : (
            // biome-ignore lint/a11y/noAutofocus: dialogs that ask for a text do so
            <input aria-label="Passphrase" autoFocus />
          )}
        </Modal>
      )}
    </>
  );
};

test('one press of Escape is one cancel, though the key is held', async () => {
  const [first, second, fixed] = [vi.fn(), vi.fn(), vi.fn()];
  await render(<NextDialog cancels={[first, second, fixed]} />);
  // Waits a frame after the raw event, so that React has had time to render and run its effects
  // before the next one.
  const press = async (type: string, repeat = false) => {
    document.body.dispatchEvent(new KeyboardEvent(type, { key: 'Escape', repeat, bubbles: true }));
    await new Promise(requestAnimationFrame);
  };

  await press('keydown');
  await expect.poll(() => first).toHaveBeenCalledTimes(1);
  // Counted from 0, this is the third dialog, which proves that the second one has been mounted
  // while the key is still down.
  await expect.element(page.getByRole('dialog').nth(2)).toBeInTheDocument();
  // The key's repeats reach a dialog that was not there when the press began; it must not take
  // them for a press of its own.
  await press('keydown', true);
  await press('keydown', true);
  await press('keyup');
  expect([first, second, fixed].map((cancel) => cancel.mock.calls.length)).toEqual([1, 0, 0]);

  // After the release a new press counts again, for both cancelable dialogs: the second gets its
  // first cancel and the first its second.
  await press('keydown');
  await expect.poll(() => second).toHaveBeenCalledTimes(1);
  await expect.poll(() => first).toHaveBeenCalledTimes(2);
  await press('keyup');
});

test('the backdrop cancels, but not when a press began in the box', async () => {
  const onCancel = vi.fn();
  const onRow = vi.fn();
  // biome-ignore lint/a11y: stands for a clickable row around the dialog
  const screen = await render(<div onClick={onRow} />);
  await screen.rerender(
    <Modal
      {...text}
      cancelable
      onCancel={onCancel}
      heading="Heading"
      header={<p>Header</p>}
      data-test="box"
    />,
  );
  const backdrop = document.querySelector<HTMLElement>('[data-test="@modal"]')!;
  const box = document.querySelector<HTMLElement>('[data-test="box"]')!;

  // Imitates marking text: the press starts in the box and the click arrives at the backdrop.
  // click() sends no mousedown of its own, so the earlier press decides.
  box.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  backdrop.click();
  await userEvent.click(page.getByText('Text'));
  // The header lies on the backdrop, yet a click on it has another target than the backdrop
  // itself.
  await userEvent.click(page.getByText('Header'));
  expect(onCancel).not.toHaveBeenCalled();

  // A press that never became a click of the box, such as one with the right button, is over by the next one.
  await userEvent.click(box, { button: 'right' });
  // Aims at the corner, since the box covers the middle. This mousedown on the backdrop clears the
  // memory of the press in the box.
  await userEvent.click(backdrop, { position: { x: 5, y: 5 } });
  expect(onCancel).toHaveBeenCalledTimes(1);
  document.querySelector<HTMLElement>('[data-test="@modal/close-button"]')?.click();
  expect(onCancel).toHaveBeenCalledTimes(2);
});

test('the focus goes round in the dialog and back in the end', async () => {
  await render(<Page />);
  await userEvent.click(page.getByText('Open'));
  // The dialog element itself gets the focus on opening, not its first control.
  await expect.element(page.getByRole('dialog', { name: 'Heading' })).toHaveFocus();
  const seen: (string | null | undefined)[] = [];
  for (let i = 0; i < 4; i++) {
    await userEvent.keyboard('{Tab}');
    seen.push(document.activeElement?.getAttribute('type'));
  }
  // Close button, text field, one stop for the two fees, then round to the close button. Neither
  // Open nor After shows up.
  expect(seen).toEqual(['button', 'text', 'radio', 'button']);
  // Backwards from the first stop leads to the last one, the fee.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  expect(document.activeElement).toHaveProperty('type', 'radio');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Open')).toHaveFocus();
});

test('the focus goes back from a dialog that follows another, though its field took it at once', async () => {
  await render(<Questions />);
  await userEvent.click(page.getByText('Open'));
  await userEvent.click(page.getByText('Next'));
  // The field has autoFocus, so it holds the focus from the moment it is mounted.
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  // The Next button, which was clicked last, is gone along with the first dialog. The focus must
  // therefore return to what was focused before the whole sequence.
  await expect.element(page.getByText('Open')).toHaveFocus();
});

test('Escape closes an open list before the dialog', async () => {
  const onCancel = vi.fn();
  await render(
    <Modal {...text} cancelable onCancel={onCancel}>
      <Select aria-label="Fruit" options={[{ label: 'Apple', value: 'apple' }]} />
    </Modal>,
  );
  await userEvent.click(page.getByRole('combobox'));
  await userEvent.keyboard('{Escape}');
  // Waiting for the option to vanish shows that the key was handled before the absence of a cancel
  // is checked.
  await expect.element(page.getByRole('option')).not.toBeInTheDocument();
  expect(onCancel).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => onCancel).toHaveBeenCalledTimes(1);
});

// Each row holds the window width, the properties, the expected style of the box and the side
// padding of the content. At 500 pixels 95vw is 475. At 576 the second length applies: 90vw is
// 518.4, reported as 518.391 since layout works in steps of 1/64 pixel. At 768 the third takes
// over with 720. A heading, noPadding or a bottom bar each remove box padding.
test.each<[number, ModalProps, Record<string, string>, string]>([
  [500, {}, { width: '475px', paddingTop: '16px' }, '16px'],
  [576, {}, { width: '518.391px', paddingTop: '35px' }, '40px'],
  [768, {}, { width: '720px', paddingTop: '35px' }, '40px'],
  [1200, { size: 'tiny', heading: 'Heading' }, { width: '360px', paddingTop: '0px' }, '32px'],
  [1200, { noPadding: true }, { paddingTop: '0px', paddingBottom: '0px' }, '0px'],
  [1200, { bottomBar: 'Bar' }, { paddingTop: '35px', paddingBottom: '0px' }, '40px'],
  [1200, { contentPaddingSide: ['8px', '21px', '21px', '21px'] }, {}, '21px'],
])('at a width of %i pixels %o fits', async (width, props, box, contentPadding) => {
  await page.viewport(width, 800);
  await render(
    <Modal {...text} {...props}>
      <p data-test="content" />
    </Modal>,
  );
  const content = document.querySelector('[data-test="content"]')!;
  expect(getComputedStyle(content.closest('[role=dialog]')!)).toMatchObject(box);
  // The parent of the test's paragraph is the content area, whose padding is separate from that of
  // the box.
  expect(getComputedStyle(content.parentElement!).paddingLeft).toBe(contentPadding);
});

test('the progress bar fills by steps and leaves the guide its room', async () => {
  await render(
    <Modal heading="Heading" totalProgressBarSteps={4} currentProgressBarStep={2} guideOpen>
      Text
    </Modal>,
  );
  // Step 2 of 4 is 50%, and half of the 720 pixels of a large dialog is 360. The selector needs
  // the style attribute to read exactly so.
  const fill = document.querySelector<HTMLElement>('[role=dialog] [style="width: 50%;"]');
  expect(fill?.offsetWidth).toBe(360);
  // The open guide takes 350 pixels of the 1280 away from the backdrop.
  expect(document.querySelector<HTMLElement>('[data-test="@modal"]')?.offsetWidth).toBe(1280 - 350);
});

test('a long dialog leaves its header in view, below what covers the top of the window', async () => {
  // The content of 900 pixels is taller than the window of 700, so something has to scroll.
  await page.viewport(770, 700);
  await render(
    <div style={{ '--TOP_INSET': '26px' } as CSSProperties}>
      <Modal {...text} header="Header">
        <div style={{ height: 900 }} />
      </Modal>
    </div>,
  );
  const backdrop = document.querySelector('[data-test="@modal"]')!;
  expect(backdrop.querySelector('[role=status]')!.getBoundingClientRect().top).toBeGreaterThan(26);
  // The backdrop has nothing to scroll, so the header on it cannot be moved out of view.
  expect(backdrop.scrollHeight).toBe(backdrop.clientHeight);
});

test('Tab reaches the cross of the pill, and leaves the dialog only while the guide is open', async () => {
  const show = (guideOpen: boolean) => (
    <>
      <Modal {...text} guideOpen={guideOpen} header={<ConfirmOnDevice title="Confirm" onCancel={() => {}} />}>
        <Button>Send</Button>
      </Modal>
      <Button>Guide</Button>
    </>
  );
  const { rerender } = await render(show(false));
  // In page order: the pill stands in the header above the box, and the guide's button comes after
  // the dialog.
  const [cross, send, guide] = page.getByRole('button').all();
  const tabTo = async (...stops: (typeof cross)[]) => {
    for (const stop of stops) {
      await userEvent.tab();
      await expect.element(stop!).toHaveFocus();
    }
  };
  // Starts from the focused box, so Send comes before the cross; from the cross Tab goes on to
  // Send instead of out to the guide.
  await tabTo(send, cross, send);
  await rerender(show(true));
  await tabTo(guide);
  // The focus stands outside on the guide's button when the guide closes; the next Tab has to
  // bring it back into the dialog.
  await rerender(show(false));
  await tabTo(cross);
});

test('Escape closes a tooltip or a menu, and only the next one the dialog around it', async () => {
  const onCancel = vi.fn();
  await render(
    <Modal {...text} cancelable onCancel={onCancel}>
      <Tooltip content="Note">
        <span>Word</span>
      </Tooltip>
      <Dropdown items={[{ key: 'all', options: [{ key: 'one', label: 'One' }] }]}>
        <Button>Menu</Button>
      </Dropdown>
    </Modal>,
  );
  for (const [open, role] of [
    [() => page.getByText('Word').hover(), 'tooltip'],
    [() => page.getByText('Menu').click(), 'menu'],
  ] as const) {
    await open();
    await expect.element(page.getByRole(role)).toBeVisible();
    await userEvent.keyboard('{Escape}');
    await expect.element(page.getByRole(role)).not.toBeInTheDocument();
  }
  // Checked after both rounds: neither the tooltip's Escape nor the menu's has reached the dialog.
  // With nothing else open, the next one does.
  expect(onCancel).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => onCancel.mock.calls.length).toBe(1);
});

test('a long title of the pill keeps clear of its picture and its cross', async () => {
  const title = 'Confirm this rather long request on the screen of your device, and then wait';
  await render(<ConfirmOnDevice title={title} brenikModel={2} onCancel={() => {}} />);
  // A range measures the text itself, over its lines if it wraps, while the element around it may
  // be wider than its words.
  const range = document.createRange();
  range.selectNodeContents(page.getByText(title).element());
  const { left, right } = range.getBoundingClientRect();
  expect(left).toBeGreaterThanOrEqual(page.getByRole('img').element().getBoundingClientRect().right);
  expect(right).toBeLessThanOrEqual(page.getByRole('button').element().getBoundingClientRect().left);
});
