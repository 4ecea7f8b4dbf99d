import { parse } from '@formatjs/icu-messageformat-parser';
import { english } from './english.ts';

const texts = Object.values(english);

const measure = () => {
  const start = performance.now();
  for (const text of texts) parse(text);
  return performance.now() - start;
};

// A text is parsed when it is first shown, so the start pays only for those on its screen.
const [cold, ...warm] = Array.from({ length: 21 }, measure);
console.log(
  `parsing all ${texts.length} messages: ${cold!.toFixed(1)} ms at first, ${warm.sort((a, b) => a - b)[10]!.toFixed(1)} ms after that`,
);
