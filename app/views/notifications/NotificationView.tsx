/*
 * Describes what a component gets to draw a notification, whether as a toast or in the list, and
 * draws the icon both share.
 */
import { type ButtonProps, Icon, type IconName } from '@orvel/components';
import type { MessageId, NestedMessage } from '@orvel/content';
import type { ComponentType, ReactElement } from 'react';
import type { NotificationEntry } from '../../state/NotificationEntry.ts';
import {
  getNotificationColor,
  getNotificationIcon,
  type NotificationVariant,
} from '../../utils/notification/notificationVariants.ts';

/**
 * Code for one kind of notification can narrow Entry to that kind.
 */
export interface NotificationViewProps<Entry = NotificationEntry> {
  notification: Entry;
  variant: NotificationVariant;
  message: NestedMessage;
  /** The variant's own without it. */
  icon?: IconName | ReactElement;
  /**
   * The list uses just the label and onClick; position and variant matter to the toast.
   */
  action?: {
    label: MessageId;
    onClick(): void;
    position?: 'bottom' | 'right';
    variant?: ButtonProps['variant'];
  };
  /**
   * The toast takes a missing value as true.
   */
  cancelable?: boolean;
  onCancel?(): void;
}

/** Draws an entry, as a toast or in the list. */
export type NotificationView = ComponentType<NotificationViewProps>;

/**
 * A name is drawn in the variant's colour, an element is returned untouched.
 */
export const NotificationIcon = ({
  variant,
  icon = getNotificationIcon(variant),
}: Pick<NotificationViewProps, 'variant' | 'icon'>) =>
  typeof icon === 'string' ? <Icon icon={icon} size={20} color={getNotificationColor(variant)} /> : icon;
