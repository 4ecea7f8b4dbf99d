/*
 * Puts the send page together: the controller hook supplies the context, the composed levels and
 * the handlers, and the components below read the form from that context. Edits travel through the
 * form to the controller, whose composed levels come back as props for the fees, the total and the
 * review button. Small components subscribe to the parts of the form that change often, which
 * keeps the rows from rendering along.
 */
import { Button, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { useFormState, useWatch } from 'react-hook-form';
import { Card } from '../../components/common/Card.tsx';
import { FeeSelector } from '../../components/send/FeeSelector.tsx';
import { useCanSign } from '../../hooks/useCanSign.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { ComposedLevels, ComposeState } from '../../state/wallet/SendState.ts';
import { hasErrors } from '../../utils/send/formErrors.ts';
import { Outputs } from './fields/Outputs.tsx';
import { Options } from './options/Options.tsx';
import { Raw } from './Raw.tsx';
import { SendContext, useSendFormContext } from './SendContext.ts';
import styles from './SendForm.module.css';
import { SendHeader } from './SendHeader.tsx';
import { TotalSent } from './TotalSent.tsx';
import { useSendFormController } from './useSendFormController.ts';

interface ReviewButtonProps {
  /**
   * It may be missing, so whoever takes it has to cope with having no composed result.
   */
  composedLevels?: ComposedLevels;
  isLoading: boolean;
  onClick(): void;
}

/**
 * A component of its own, because it subscribes to the form's options and would otherwise make the
 * whole page render when they change.
 */
const ReviewButton = ({ composedLevels, isLoading, onClick }: ReviewButtonProps) => {
  const { form } = useSendFormContext();
  const canSign = useCanSign(form, composedLevels);
  const online = useSelector(({ orvel }) => orvel.online);
  // This picks the label only; signing starts through the same onClick either way.
  const isBroadcast = useWatch({ control: form.control, name: 'options' }).includes('broadcast');
  return (
    <Button
      className={styles.submit}
      data-test="@send/review-button"
      isDisabled={!canSign || !online || isLoading}
      onClick={onClick}
    >
      <Translation id={isBroadcast ? 'REVIEW_AND_SEND_TRANSACTION' : 'SIGN_TRANSACTION'} />
    </Button>
  );
};

/** Tells the rows through their styles that the form has an error, so that none of them renders for it. */
const Fields = ({ isHidden, children }: { isHidden: boolean; children: ReactNode }) => {
  // The subscription renders this component alone. The children were created by the parent and
  // keep their identity, so React skips them.
  const { errors } = useFormState({ control: useSendFormContext().form.control });
  return (
    <div className={cx(styles.form, hasErrors(errors) && styles.invalid)} hidden={isHidden}>
      {children}
    </div>
  );
};

export const SendForm = (props: Pick<ComposeState, 'account' | 'network'>) => {
  // The controller's import count is the key of the outputs: when it changes, React mounts all
  // rows anew instead of reusing fields that hold earlier values.
  const { context, outputs, composedLevels, changeFeeLevel, ...controller } = useSendFormController(props);
  const { form, account, feeInfo } = context;
  // While this is set, the ordinary fields are hidden but stay mounted, so they are still there
  // when the raw form closes.
  const isRaw = useSelector(({ wallet }) => !!wallet.send.sendRaw);
  return (
    <SendContext value={context}>
      <SendHeader
        hasOpReturn={outputs.some(({ type }) => type === 'opreturn')}
        onClear={controller.isDirty ? controller.resetContext : undefined}
        onImport={controller.loadTransaction}
      />
      {isRaw && <Raw network={props.network} />}
      <Fields isHidden={isRaw}>
        <Card noPadding className={styles.outputs}>
          <Outputs key={controller.imports} outputs={outputs} />
          <Options />
        </Card>
        <Card className={styles.card}>
          <FeeSelector {...{ form, account, feeInfo, composedLevels, changeFeeLevel }} showLabel />
        </Card>
        <TotalSent composedLevels={composedLevels} />
        <ReviewButton
          composedLevels={composedLevels}
          isLoading={controller.isLoading}
          onClick={controller.signTransaction}
        />
      </Fields>
    </SendContext>
  );
};
