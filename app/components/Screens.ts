import { type ComponentType, lazy, type ReactNode } from 'react';
import type { Prerequisite } from '../state/OrvelState.ts';
import type { UserModalPayload } from '../state/UserModalPayload.ts';
import type { ForegroundAppName, Route, RouteName } from '../tables/ROUTES.ts';

export interface ForegroundAppProps {
  cancelable: boolean;
  onCancel(): void;
  closeModalApp(preserveParams?: boolean): void;
  getBackgroundRoute(): Route | undefined;
  /** The open dialog without its backdrop, for applications that show it in their own frame. */
  modal?: ReactNode;
  prerequisite?: Prerequisite;
}

export type DialogType = UserModalPayload['type'];

/** A dialog gets the fields that it was opened with. */
export type DialogProps<Type extends DialogType> = UserModalPayload & { type: Type; onCancel(): void };

/** What a view folder shows. */
export interface Screens {
  pages?: { [Name in RouteName]?: ComponentType };
  apps?: { [Name in ForegroundAppName]?: ComponentType<ForegroundAppProps> };
  dialogs?: { [Type in DialogType]?: ComponentType<DialogProps<Type>> };
}

/** A module's component, loaded when it is first shown. */
export const lazyScreen = <Module, Name extends keyof Module>(load: () => Promise<Module>, name: Name) =>
  lazy(async () => ({ default: (await load())[name] as ComponentType })) as Module[Name];
