/*
 * Ready-made buttons that differ in look, label and test id. Attributes written before the spread
 * are defaults that a caller can replace, while a `className` taken out of the props is joined
 * with the button's own class.
 */
import { Button, type ButtonProps, cx } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ComponentProps } from 'react';
import styles from './buttons.module.css';

export const ButtonCta = ({ className, ...rest }: ButtonProps) => (
  <Button {...rest} className={cx(styles.wide, className)} />
);

export const ButtonAlt = (props: ButtonProps) => <Button variant="secondary" {...props} />;

export const ButtonBack = ({ className, ...rest }: ButtonProps) => (
  <Button
    variant="tertiary"
    icon="ARROW_LEFT"
    data-test="@onboarding/back-button"
    {...rest}
    className={cx(styles.back, className)}
  />
);

/**
 * A native button instead of the library's, so it takes plain button props. The default type keeps
 * it from submitting a form around it.
 */
export const ButtonSkip = ({ className, ...rest }: ComponentProps<'button'>) => (
  <button
    type="button"
    data-test="@onboarding/skip-button"
    {...rest}
    className={cx(styles.skip, className)}
  />
);

/**
 * The label is fixed, since children written in JSX win over any `children` in the spread props.
 * The test id can be replaced.
 */
export const RetryButton = (props: ButtonProps) => (
  <Button data-test="@firmware/retry-button" {...props}>
    <Translation id="TR_RETRY" />
  </Button>
);

/**
 * Wide through `ButtonCta`, which passes the test id on with the rest of the props.
 */
export const ContinueButton = (props: ButtonProps) => (
  <ButtonCta data-test="@firmware/continue-button" {...props}>
    <Translation id="TR_CONTINUE" />
  </ButtonCta>
);

export const InstallButton = (props: ButtonProps) => (
  <ButtonCta data-test="@firmware/install-button" {...props}>
    <Translation id="TR_INSTALL" />
  </ButtonCta>
);

export const CloseButton = (props: ButtonProps) => (
  <Button {...props}>
    <Translation id="TR_CLOSE" />
  </Button>
);

/** The quiet way out of a dialog. */
export const LeaveButton = ({ label = 'TR_CLOSE', ...rest }: ButtonProps & { label?: MessageId }) => (
  <Button variant="tertiary" icon="CROSS" {...rest}>
    <Translation id={label} />
  </Button>
);
