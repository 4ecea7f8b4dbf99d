/**
 * Gives the base address of the partner's server for each environment.
 */
export const SWAPRY_SERVERS = {
  production: 'https://exchange.swapry.example',
  staging: 'https://staging-exchange.swapry.example',
  localhost: 'http://localhost:3330',
} as const;
