import { DeviceImage, Icon, type IconName } from '@orvel/components';
import type { ReactNode } from 'react';
import styles from './DeviceMatrixExplanation.module.css';

export interface MatrixExplanationItem {
  key: string;
  title: ReactNode;
  icon?: IconName;
  iconColor?: string;
  iconSize?: number;
  /** The model that is pictured where there is no icon. */
  deviceImage?: 1 | 2;
}

/** Stands beside a keypad, where there is room for it. */
export const DeviceMatrixExplanation = ({ items }: { items: MatrixExplanationItem[] }) => (
  <ul className={styles.list}>
    {items.map(({ key, title, icon, iconColor, iconSize = 26, deviceImage }) => (
      <li key={key} className={styles.item}>
        <div className={styles.picture}>
          {icon ? (
            <Icon icon={icon} color={iconColor} size={iconSize} />
          ) : (
            <DeviceImage brenikModel={deviceImage} height={40} />
          )}
        </div>
        {title}
      </li>
    ))}
  </ul>
);
