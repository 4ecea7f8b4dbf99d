import type { Screens } from '../../components/Screens.ts';

export const PAGE_MAP: NonNullable<Screens['pages']> = {};

export const FOREGROUND_APPS: NonNullable<Screens['apps']> = {};

export const DIALOGS: NonNullable<Screens['dialogs']> = {};
