export { accumulative } from './accumulative.ts';
export { bnb } from './bnb.ts';
export { anyOf, coinselect, sortByScore } from './coinselect.ts';
export { dustThreshold, getFee, utxoScore } from './fees.ts';
export { finalize } from './finalize.ts';
export { bignumberOrNaN, sumOrNaN, uintOrNaN, ZERO } from './numbers.ts';
export {
  getVarIntSize,
  INPUT_SCRIPT_LENGTH,
  inputBytes,
  inputWeight,
  OUTPUT_SCRIPT_LENGTH,
  outputBytes,
  outputWeight,
  transactionBytes,
  transactionWeight,
} from './sizes.ts';
export { split } from './split.ts';
export { filterCoinbase, tryConfirmed } from './tryConfirmed.ts';
