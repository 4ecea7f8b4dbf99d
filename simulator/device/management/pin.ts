/*
 * Asks for the current or a new PIN in the model's own way: sorn takes it on the device, while
 * other models show a shuffled keypad and the host sends back only key positions. choosePin
 * returns the new PIN without storing it, which is left to the caller.
 */
import { randomInt, timingSafeEqual } from 'node:crypto';
import type { Exchange } from '../Exchange.ts';

/**
 * These names also complete the PinMatrixRequestType_ value sent to the host, so renaming one
 * changes the message.
 */
type Occasion = 'Current' | 'NewFirst' | 'NewSecond';

const prompts: Record<Occasion, string> = {
  Current: 'Enter your PIN',
  NewFirst: 'Enter a new PIN',
  NewSecond: 'Enter the new PIN again',
};

/** Asks for the PIN, unless the device is open already. */
export async function unlock(exchange: Exchange): Promise<void> {
  if (exchange.device.unlocked) return;
  await checkPin(exchange);
  exchange.device.unlocked = true;
}

/** Asks for the PIN that the device has now. */
export async function checkPin(exchange: Exchange): Promise<void> {
  const pin = Buffer.from(exchange.device.stored.pin);
  // An empty PIN means that none is set, so unlock opens such a device without a question.
  if (pin.length === 0) return;
  const entered = Buffer.from(await enterPin(exchange, 'Current'));
  // timingSafeEqual throws on buffers of different length, so the lengths are compared first.
  if (entered.length !== pin.length || !timingSafeEqual(entered, pin)) {
    exchange.fail('Failure_PinInvalid', 'PIN invalid');
  }
}

/** Has a new PIN entered twice. */
export async function choosePin(exchange: Exchange): Promise<string> {
  const pin = await enterPin(exchange, 'NewFirst');
  // Also turns away the "?" that enterPin puts in for an unknown key.
  if (!/^\d{1,50}$/.test(pin)) exchange.fail('Failure_PinInvalid', 'PIN invalid');
  if ((await enterPin(exchange, 'NewSecond')) !== pin) exchange.fail('Failure_PinMismatch', 'PIN mismatch');
  return pin;
}

async function enterPin(exchange: Exchange, occasion: Occasion): Promise<string> {
  const prompt = prompts[occasion];
  if (exchange.model === 'sorn') return exchange.enter('pin', 'ButtonRequest_PinEntry', [prompt]);

  const matrix = shuffled('123456789');
  // The rows follow a numeric keypad: the top left place is key 7 and shows matrix[6].
  const rows = ['789', '456', '123'].map((keys) => [...keys].map((key) => matrix[Number(key) - 1]).join(' '));
  exchange.show([prompt, ...rows], { matrix });
  const type = `PinMatrixRequestType_${occasion}`;
  const { message } = await exchange.ask('PinMatrixRequest', { type }, 'PinMatrixAck');
  exchange.show(['Please wait']);
  // If the matrix starts with 381, key 2 stands for the digit 8.
  return [...message.pin].map((key) => matrix[Number(key) - 1] ?? '?').join('');
}

/**
 * Each round takes one random digit out of the rest, so every digit turns up exactly once.
 */
function shuffled(digits: string): string {
  const rest = [...digits];
  return [...digits].map(() => rest.splice(randomInt(rest.length), 1)).join('');
}
