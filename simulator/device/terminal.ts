import { emitKeypressEvents, type Key } from 'node:readline';
import type { Device } from './Device.ts';

/** Draws the device's screen; Enter presses, Escape refuses, and what the device wants typed is typed. */
export function openTerminal(device: Device, quit: () => void): { draw(): void } {
  let text = '';

  const draw = () => {
    const { waits } = device.person;
    const lines = device.plugged ? device.screen : ['(not plugged in)'];
    const width = Math.max(28, ...lines.map((line) => line.length));
    const keys =
      waits === 'press'
        ? 'Enter: confirm   Esc: refuse'
        : waits
          ? `Type the ${waits}: ${waits === 'pin' ? '*'.repeat(text.length) : text}`
          : `Ctrl-U: ${device.plugged ? 'unplug' : 'plug in'}   Ctrl-C: quit`;
    const edge = '─'.repeat(width + 2);
    const rows = lines.map((line) => `│ ${line.padEnd(width)} │`);
    process.stdout.write(`\x1b[2J\x1b[H${[`┌${edge}┐`, ...rows, `└${edge}┘`, keys].join('\n')}\n`);
  };

  const take = (typed: string | undefined, { name, ctrl }: Key) => {
    const { person } = device;
    if (ctrl && name === 'c') return quit();
    if (ctrl && name === 'u') return device.plugged ? device.unplug() : device.plug();
    if (!person.waits) return;
    if (name === 'escape') {
      text = '';
      person.refuse();
    } else if (name === 'return') {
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
  process.stdin.setRawMode(true);
  process.stdin.on('keypress', take);
  return { draw };
}
