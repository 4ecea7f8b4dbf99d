/** The option whose label has the typed text earliest; among equals the first. */
export const findTypedOption = <Option extends { label?: unknown }>(
  options: readonly Option[],
  text: string,
): Option | undefined => {
  const wanted = text.toLowerCase();
  let [best, bestPlace]: [Option | undefined, number] = [undefined, Number.POSITIVE_INFINITY];
  for (const option of options) {
    const place = String(option.label ?? '')
      .toLowerCase()
      .indexOf(wanted);
    if (place >= 0 && place < bestPlace) [best, bestPlace] = [option, place];
  }
  return best;
};
