/*
 * Gives out one fixed record of Linux packages; nothing is loaded, and the addresses stay relative
 * to an empty directory.
 */
import type { InstallerPackage } from './TransportInfo.ts';

export interface UdevInfo {
  directory: string;
  packages: InstallerPackage[];
}

const info: UdevInfo = {
  directory: '',
  packages: [
    { name: 'RPM package', platform: ['rpm32', 'rpm64'], url: '/udev/brenik-udev-2-1.noarch.rpm' },
    { name: 'DEB package', platform: ['deb32', 'deb64'], url: '/udev/brenik-udev_2_all.deb' },
  ],
};

export const getUdevInfo = (): UdevInfo => info;
