/*
 * Shows the device in a terminal and passes key presses on to it. Typed characters gather in a
 * buffer until Enter hands them to the person object, whose current wait decides what a key means.
 * Each drawing replaces the last one in place, which works only while the count of drawn rows
 * matches what is on the screen.
 */
import { emitKeypressEvents, type Key } from 'node:readline';
import type { Device } from './Device.ts';

/** Cuts a line that is longer than the screen is wide. */
const wrap = (line: string, width: number): string[] => line.match(new RegExp(`.{1,${width}}`, 'g')) ?? [''];

/** Draws the device's screen; Enter presses, Escape refuses, and what the device wants typed is typed. */
export function openTerminal(device: Device, quit: () => void): { draw(): void } {
  let text = '';
  /** Rows of the last drawing, which the next one takes the place of. */
  let drawn = 0;

  // The choice follows what the device waits for. A PIN is masked, so four typed digits show as
  // ****, while other text stays readable.
  const describeKeys = () => {
    const { waits } = device.person;
    if (waits === 'press') return 'Enter: confirm   Esc: refuse';
    if (waits) return `Type the ${waits}: ${waits === 'pin' ? '*'.repeat(text.length) : text}`;
    return `Ctrl-U: ${device.plugged ? 'unplug' : 'plug in   Ctrl-B: plug in with the buttons held'}   Ctrl-C: quit`;
  };

  const draw = () => {
    // The borders and their inner spaces take four columns; without a known width, 80 columns
    // leave 76.
    const room = (process.stdout.columns || 80) - 4;
    const lines = (device.plugged ? device.screen : ['(not plugged in)']).flatMap((line) => wrap(line, room));
    // The box is at least 28 wide where there is room, and grows to the longest line.
    const width = Math.max(Math.min(28, room), ...lines.map((line) => line.length));
    const edge = '─'.repeat(width + 2);
    const rows = [
      `┌${edge}┐`,
      ...lines.map((line) => `│ ${line.padEnd(width)} │`),
      `└${edge}┘`,
      describeKeys().slice(0, room),
    ];
    // The cursor rests on the row below the last drawing, so going up by the drawn rows reaches
    // its top; everything from there down is then cleared.
    process.stdout.write(`${drawn ? `\x1b[${drawn}A` : ''}\r\x1b[J${rows.join('\n')}\n`);
    drawn = rows.length;
  };

  const take = (typed: string | undefined, { name, ctrl }: Key) => {
    const { person } = device;
    // The control keys come before the check for a wait, so they work even when the device asks
    // nothing.
    if (ctrl && name === 'c') return quit();
    if (ctrl && name === 'u') return device.plugged ? device.unplug() : device.plug();
    if (ctrl && name === 'b' && !device.plugged) return device.plug(true);
    if (!person.waits) return;
    if (name === 'escape') {
      text = '';
      person.refuse();
    } else if (name === 'return') {
      // The buffer is emptied before the device hears of the entry, so its next question starts
      // with nothing typed.
      const entered = text;
      text = '';
      if (person.waits === 'press') person.press();
      else person.type(entered);
    } else if (name === 'backspace') {
      text = text.slice(0, -1);
    } else if (person.waits !== 'press' && typed && !ctrl) {
      text += typed;
    }
    draw();
  };

  emitKeypressEvents(process.stdin);
  // Raw mode delivers each key at once, without waiting for Enter. Ctrl-C then arrives as a key
  // and no longer ends the program by itself, hence its case above.
  process.stdin.setRawMode(true);
  process.stdin.on('keypress', take);
  return { draw };
}
