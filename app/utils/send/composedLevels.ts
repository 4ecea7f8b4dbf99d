import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type { ComposedLevels, PrecomposedTx, SendFormValues } from '../../state/wallet/SendState.ts';

type Label = FormFeeLevel['label'];

/** The result of a form's level, unless it can't be paid. */
export const getPayableLevel = (levels: ComposedLevels | undefined, selectedFee: Label = 'normal') => {
  const result = levels?.[selectedFee];
  return result?.type === 'error' ? undefined : result;
};

/** No level can be paid, and the user has named no rate of their own. */
export const needsLowerFee = (levels: ComposedLevels): boolean =>
  !levels.custom && Object.values(levels).every(({ type }) => type === 'error');

const canPay = (result?: PrecomposedTx) => !!result && result.type !== 'error';
const paysInFull = (result?: PrecomposedTx) =>
  !!result && result.type !== 'error' && result.decreasedOutputId === undefined;

/** The level to which a form moves, when its own can't be paid and the user hasn't insisted on it. */
export const findFallbackLevel = (
  levels: ComposedLevels,
  { selectedFee, setMaxOutputId }: Pick<SendFormValues, 'selectedFee' | 'setMaxOutputId'>,
  prefer: 'first' | 'last',
): Label | undefined => {
  const current = levels[selectedFee ?? 'normal'];
  const labels = Object.keys(levels) as Label[];
  const find = (works: (result?: PrecomposedTx) => boolean) =>
    (prefer === 'first' ? labels : labels.toReversed()).find((label) => works(levels[label]));

  // A receiver gets less only by the user's choice of level, or when no level leaves them the whole amount.
  if (!selectedFee && !paysInFull(current))
    return find(paysInFull) ?? (canPay(current) ? undefined : find(canPay));
  const mayMove = !current || (setMaxOutputId !== undefined && selectedFee !== 'custom');
  return mayMove && !canPay(current) ? find(canPay) : undefined;
};
