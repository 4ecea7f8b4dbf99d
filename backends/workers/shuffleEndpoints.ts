/** Shuffles in place, every order being as likely as any other. */
export const shuffleEndpoints = <T>(endpoints: T[]): T[] => {
  for (let i = endpoints.length - 1; i > 0; i--) {
    const j = Math.floor(Math.random() * (i + 1));
    [endpoints[i], endpoints[j]] = [endpoints[j]!, endpoints[i]!];
  }
  return endpoints;
};
