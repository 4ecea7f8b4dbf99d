/*
 * Renders a cross button that calls the `goto` action for the `wallet-index` route without waiting
 * for its result. The button has no text, so the translated word for closing is its accessible
 * name.
 */
import { Button } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';

/** Leads back to the transactions of the same account. */
export const AccountFormCloseButton = ({ isWhite }: { isWhite?: boolean }) => {
  const actions = useActions({ goto });
  const { translationString } = useTranslation();
  return (
    <Button
      variant="tertiary"
      isWhite={isWhite}
      icon="CROSS"
      size={16}
      style={{ padding: 8 }}
      aria-label={translationString('TR_CLOSE')}
      data-test="@wallet/menu/close-button"
      onClick={() => void actions.goto('wallet-index', undefined, true)}
    />
  );
};
