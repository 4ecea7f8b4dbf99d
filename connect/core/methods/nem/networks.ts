/** The first byte of a network's addresses. */
export const NEM_MAINNET = 104;
export const NEM_TESTNET = 152;
export const NEM_MIJIN = 96;

export const NETWORKS = Object.freeze({ mainnet: NEM_MAINNET, testnet: NEM_TESTNET, mijin: NEM_MIJIN });
