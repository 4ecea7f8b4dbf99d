/*
 * Merges the recovery state, the kind of word input that the open modal asks for, and the recovery
 * actions into one record.
 */
import {
  checkSeed,
  recoverDevice,
  resetRecoveryReducer,
  setAdvancedRecovery,
  setRecoveryStatus,
  setWordsCount,
} from '../actions/recovery/recoveryActions.ts';
import { getDeviceWindowType } from '../utils/device/deviceRequests.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

/**
 * Any other window type, or no modal request, finds no entry and leaves `wordRequestInputType`
 * undefined.
 */
const WORD_INPUTS: Record<string, 6 | 9 | 'plain'> = {
  WordRequestType_Matrix6: 6,
  WordRequestType_Matrix9: 9,
  WordRequestType_Plain: 'plain',
};

export const useRecovery = () => ({
  ...useSelector(({ recovery, modal }) => ({
    ...recovery,
    wordRequestInputType: WORD_INPUTS[getDeviceWindowType(modal) ?? ''],
  })),
  ...useActions({
    setWordsCount,
    setAdvancedRecovery,
    recoverDevice,
    checkSeed,
    setStatus: setRecoveryStatus,
    resetReducer: resetRecoveryReducer,
  }),
});
