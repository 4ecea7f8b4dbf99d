import type { FeeInfo } from '@orvel/connect';
import type { FeeLevel, NetworkFees } from '../../state/wallet/FeesState.ts';
import { COIN_NETWORKS } from '../../tables/NETWORKS.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { GWEI_DECIMALS } from '../../utils/transaction/ethereumFields.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';

const FEE_LEVEL_ORDER: readonly (string | undefined)[] = ['low', 'economy', 'normal', 'high'];

/** An estimate lasts for so many blocks. */
const FEE_LIFETIME = 10;

const ZERO_ADDRESS = `0x${'0'.repeat(40)}`;
/** Every Ethereum server that estimates at all has an estimate for this. */
export const PLAIN_TRANSFER = { blocks: [2], specific: { from: ZERO_ADDRESS, to: ZERO_ADDRESS } };

const sortFeeLevels = (levels: readonly Partial<FeeLevel>[]) =>
  levels.toSorted((a, b) => FEE_LEVEL_ORDER.indexOf(a.label) - FEE_LEVEL_ORDER.indexOf(b.label));

const toNetworkFees = (info: FeeInfo, blockHeight: number): NetworkFees => ({
  ...info,
  blockHeight,
  levels: sortFeeLevels(info.levels as Partial<FeeLevel>[]).map(
    (level) => ({ ...level, label: level.label ?? 'normal' }) as FeeLevel,
  ),
});

/** The backend's guess is in wei, and anything that it likes. Nothing when no fee can be made of it. */
const boundGasPrice = ({ maxFee, levels }: FeeInfo) => {
  const most = new Decimal(maxFee).shiftedBy(GWEI_DECIMALS);
  const bounded = levels.map((level) => ({
    ...level,
    feePerUnit: Decimal.min(level.feePerUnit, most).toFixed(),
  }));
  return bounded.length && bounded.every(({ feePerUnit }) => Number(feePerUnit) > 0) ? bounded : undefined;
};

/** The usual fees of all coins, which the core knows without a backend. */
export const preloadFeeInfo =
  (): Thunk<Promise<void>> =>
  async (dispatch, _getState, { connect }) => {
    const entries = await Promise.all(
      COIN_NETWORKS.filter(({ isHidden }) => !isHidden).map(async ({ symbol: coin }) => {
        const response = await connect.blockchainEstimateFee({ coin, request: { feeLevels: 'preloaded' } });
        return response.success ? [[coin, toNetworkFees(response.payload, 0)] as const] : [];
      }),
    );
    dispatch({ type: '@blockchain/update-fee', payload: Object.fromEntries(entries.flat()) });
  };

/** Attempts in a row that gave no estimate, by server. */
const getFailures = perStore(() => new Map<string, { count: number; height: number }>());

/**
 * Asks a coin's backend for its fees, unless the last estimate is still good. Without an estimate the last ones stay,
 * and it is asked again: soon at first, then ever more rarely, as a server that stays silent costs the whole line.
 */
export const updateFeeInfo =
  (symbol: string): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const network = getNetwork(symbol.toLowerCase());
    if (!network) return;
    const coin = network.symbol;
    const getEstimateHeight = () => getState().wallet.fees[coin]!.blockHeight;
    const { blockHeight, url } = getState().wallet.blockchain[coin]!;
    if (getEstimateHeight() > 0 && blockHeight - getEstimateHeight() < FEE_LIFETIME) return;
    const failures = getFailures(getState);
    const server = `${coin} ${url}`;
    const { count = 0, height = 0 } = failures.get(server) ?? {};
    if (blockHeight - height < Math.min(count - 1, FEE_LIFETIME)) return;
    failures.set(server, { count: count + 1, height: blockHeight });

    const response = await connect.blockchainEstimateFee({
      coin,
      request: network.networkType === 'ethereum' ? PLAIN_TRANSFER : { feeLevels: 'smart' },
    });
    if (!response.success || getEstimateHeight() > blockHeight) return;
    const { isFallback, ...payload } = response.payload;
    if (isFallback) return;
    // The core has bounded the other estimates.
    const levels = network.networkType === 'ethereum' ? boundGasPrice(payload) : payload.levels;
    if (!levels) return;
    failures.delete(server);
    dispatch({
      type: '@blockchain/update-fee',
      payload: { [coin]: toNetworkFees({ ...payload, levels }, blockHeight) },
    });
  };
