/** How Zcash transactions are signed since the last upgrade of its chains. The coin data names an older branch. */
export const ZCASH_SIGN_PARAMS = {
  overwintered: true,
  version: 4,
  versionGroupId: 0x892f2085,
  branchId: 0xe9ff75a6,
};
