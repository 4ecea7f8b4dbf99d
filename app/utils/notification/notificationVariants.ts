/*
 * Gives a notification its icon and colour from one table keyed by variant.
 */
import { colors, type IconName } from '@orvel/components';

export type NotificationVariant = 'info' | 'warning' | 'error' | 'success' | 'transparent';

/**
 * Warning and error share an icon and differ in colour alone. "transparent" has no icon, so
 * callers of getNotificationIcon must cope with undefined.
 */
const VARIANTS: Record<NotificationVariant, { icon?: IconName; color: string }> = {
  info: { icon: 'INFO_ACTIVE', color: colors.TYPE_BLUE },
  warning: { icon: 'WARNING_ACTIVE', color: colors.TYPE_ORANGE },
  error: { icon: 'WARNING_ACTIVE', color: colors.TYPE_RED },
  success: { icon: 'CHECK', color: colors.TYPE_GREEN },
  transparent: { color: 'transparent' },
};

export const getNotificationIcon = (variant: NotificationVariant): IconName | undefined =>
  VARIANTS[variant].icon;
export const getNotificationColor = (variant: NotificationVariant): string => VARIANTS[variant].color;
