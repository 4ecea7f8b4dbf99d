import { createContext, type ReactNode } from 'react';

/** Through this a page fills the frame around it. */
export interface Layout {
  title?: string;
  /** In the side column, or above the page when `isMenuInline`. */
  menu?: ReactNode;
  isMenuInline?: boolean;
  /** Above the page. */
  appMenu?: ReactNode;
  /** A page calls it in an effect: on mount, and whenever its title changes. */
  setLayout?(title?: string, menu?: ReactNode, appMenu?: ReactNode): void;
}

export const LayoutContext = createContext<Layout>({});
