import { type ComponentProps, type MouseEvent, type ReactNode, useId } from 'react';

export interface ChoiceProps extends Omit<ComponentProps<'div'>, 'onClick'> {
  isChecked?: boolean;
  /** Called for a click on the marker or the label, and for the space bar. */
  onClick?: (event: MouseEvent<HTMLDivElement>) => void;
  children?: ReactNode;
}

interface Props extends ChoiceProps {
  type: 'checkbox' | 'radio';
  labelClassName?: string;
}

/**
 * A native control and its label. The label is no label element: that would send every click on it a second
 * time, and a clickable row around it would hear both.
 */
export const Choice = ({
  type,
  isChecked = false,
  children,
  labelClassName,
  'aria-label': ariaLabel,
  ...rest
}: Props) => {
  const labelId = useId();
  return (
    <div role="presentation" {...rest}>
      <input
        type={type}
        checked={isChecked}
        readOnly
        aria-label={ariaLabel}
        aria-labelledby={children && !ariaLabel ? labelId : undefined}
      />
      {children && (
        <div id={labelId} className={labelClassName}>
          {children}
        </div>
      )}
    </div>
  );
};
