/** An address, or a link such as "bitcoin:ADDRESS?amount=0.5", with its parameters as they stand there. */
export const parsePaymentRequest = (text: string): Record<string, string> & { address: string } => {
  const [scheme = '', ...rest] = text.split(':');
  const [address = '', query = ''] = (rest.length ? rest.join('') : scheme).split('?');
  const parameters = query
    .split('&')
    .map((part) => part.split('=', 2))
    .filter(({ length }) => length === 2);
  return { ...Object.fromEntries(parameters), address };
};
