import type { ComponentProps, MouseEvent } from 'react';
import type { IconName } from '../pictures/ICONS.ts';
import { Icon, type IconProps } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import styles from './Link.module.css';
import type { TextSize } from './TextSize.ts';

export interface LinkProps extends ComponentProps<'a'> {
  variant?: 'underline' | 'nostyle';
  size?: TextSize;
  icon?: IconName;
  iconProps?: Partial<IconProps>;
}

const ICON_SIZES = { normal: 16, small: 14, tiny: 12 };

/** A link that opens outside; with a click handler and no address it is a button that looks like one. */
export const Link = ({
  variant,
  size,
  icon,
  iconProps,
  onClick,
  className,
  children,
  ...rest
}: LinkProps) => {
  const look = {
    className: cx(styles.link, variant && styles[variant], size && styles[size], className),
    onClick: (event: MouseEvent<HTMLAnchorElement & HTMLButtonElement>) => {
      onClick?.(event);
      // A link in a clickable row is not a click on the row.
      event.stopPropagation();
    },
    children: (
      <>
        {children}
        {icon && (
          <span className={styles.icon}>
            <Icon
              icon={icon}
              size={size ? ICON_SIZES[size] : 24}
              color="var(--TYPE_DARK_GREY)"
              {...iconProps}
            />
          </span>
        )}
      </>
    ),
  };
  return onClick && !rest.href ? (
    <button type="button" {...(rest as ComponentProps<'button'>)} {...look} />
  ) : (
    <a target="_blank" rel="noreferrer noopener" {...rest} {...look} />
  );
};
