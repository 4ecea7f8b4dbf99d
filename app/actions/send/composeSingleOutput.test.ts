import { expect, test } from 'vitest';
import type { ComposeState, SendFormValues } from '../../state/wallet/SendState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { composeAction } from './composeAction.ts';

const ETHER = 10n ** 18n;
const CONTRACT = '0x51f3A7c09D2E48B6A1C7E5F40b93d8262E6fa0C1';
const refusal = {
  success: false as const,
  payload: { error: 'execution reverted', code: 'veskar/websocket_error_message' },
};

interface Call {
  specific: { to: string; value?: string };
}
type Estimates = (call: Call['specific']) => boolean;

/** It keeps no less than half an ether. */
const thresholdContract: Estimates = ({ to, value = '0x0' }) =>
  to !== CONTRACT || BigInt(value) >= ETHER / 2n;
const nothing: Estimates = () => false;
const custom = { selectedFee: 'custom', feePerUnit: '2' } as const;

test.each<[string, Estimates, Partial<SendFormValues>, object]>([
  ['all of it for a contract that turns down a trifle', thresholdContract, {}, { feeLimit: '51000' }],
  ['nothing where no payment is estimated', nothing, {}, { error: 'PAYMENT_LACKS_GAS_LIMIT' }],
  ['but with a typed gas limit', nothing, { ...custom, feeLimit: '60000' }, { feeLimit: '60000' }],
])('offers %s', async (_, estimates, more, expected) => {
  const { dispatch } = createTestStore({
    blockchainEstimateFee: ({ request: { specific } }: { request: Call }) =>
      estimates(specific) ? success({ levels: [{ feePerUnit: '1', feeLimit: '51000' }] }) : refusal,
  });
  const state: ComposeState = {
    account: createAccount({
      symbol: 'eth',
      networkType: 'ethereum',
      balance: String(ETHER),
      availableBalance: String(ETHER),
    }),
    network: getNetwork('eth')!,
    feeInfo: {
      blockHeight: 1,
      blockTime: 1,
      minFee: 1,
      maxFee: 9,
      levels: [{ label: 'normal', feePerUnit: '1', blocks: 1, feeLimit: '21000' }],
    },
  };
  const outputs = [{ ...EMPTY_PAYMENT_OUTPUT, address: CONTRACT }];
  const levels = await dispatch(
    composeAction({ ...SEND_FORM_DEFAULTS, outputs, setMaxOutputId: 0, ...more }, state),
  );
  expect(levels?.[more.selectedFee ?? 'normal']).toMatchObject(expected);
});
