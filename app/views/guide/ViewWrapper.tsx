import { createContext, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import styles from './ViewWrapper.module.css';

/** True while the view is scrolled away from its top. */
export const ScrollContext = createContext(false);

/** The scrolling body of a view. It takes the focus, as the button that led here is gone. */
export const ViewWrapper = ({ children }: { children: ReactNode }) => {
  const [isScrolled, setIsScrolled] = useState(false);
  const view = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!view.current?.contains(document.activeElement)) view.current?.focus({ preventScroll: true });
  }, []);

  return (
    <div
      ref={view}
      className={styles.view}
      tabIndex={-1}
      data-test="@guide/view"
      onScroll={({ currentTarget }) => setIsScrolled(currentTarget.scrollTop !== 0)}
    >
      <ScrollContext value={isScrolled}>{children}</ScrollContext>
    </div>
  );
};

export const Content = ({ children }: { children: ReactNode }) => (
  <div className={styles.content}>{children}</div>
);
