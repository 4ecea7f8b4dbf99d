/** What a link such as "bitcoin:ADDRESS?amount=0.1" asks for; nothing when the text is none. */
export const readPaymentLink = (text: string): { address: string; amount?: string } | undefined => {
  const [, address, query] = /^bitcoin:([^?]+)(?:\?(.*))?$/i.exec(text.trim()) ?? [];
  if (!address) return undefined;
  return { address, amount: new URLSearchParams(query).get('amount') ?? undefined };
};
