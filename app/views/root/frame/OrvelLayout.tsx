/*
 * Arranges the navigation, the page, its menus and the guide, and keeps the page's scroll
 * position. A page calls `setLayout` from the context; the title, menu and app menu it hands over
 * are kept in state here and rendered outside the page itself. The modal and guide states decide
 * where the menu goes, whether the contents are inert and what the keyboard shortcuts do.
 */
import {
  type ReactNode,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { closeGuide, openGuide } from '../../../actions/guide/guideActions.ts';
import { type Layout, LayoutContext } from '../../../components/common/LayoutContext.ts';
import { MenuSecondary } from '../../../components/common/MenuSecondary.tsx';
import { PageHead } from '../../../components/common/PageHead.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useLayoutSize } from '../../../hooks/useLayoutSize.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { selectIsGuideShown } from '../../../utils/guide/selectIsGuideShown.ts';
import { DiscoveryProgress } from './DiscoveryProgress.tsx';
import { GuideColumn } from './GuideColumn.tsx';
import { NavigationBar } from './NavigationBar.tsx';
import styles from './OrvelLayout.module.css';

/** F1 opens and closes the guide. Escape closes it too, unless a dialog has the key. */
const useGuideShortcuts = (isGuideOpen: boolean, isModalOpen: boolean) => {
  const actions = useActions({ openGuide, closeGuide });
  // As an effect event it sees the latest `isGuideOpen` and `isModalOpen`, although the listener
  // is added only once.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // F1 gets through in any state. Escape gets through only with the guide open and no modal, so
    // below it can only close.
    if (event.key !== 'F1' && (event.key !== 'Escape' || isModalOpen || !isGuideOpen)) return;
    event.preventDefault();
    if (isGuideOpen) actions.closeGuide();
    else actions.openGuide();
  });
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
};

/** The frame around the pages, which hand it their title and menus through `LayoutContext`. */
export const OrvelLayout = ({ children }: { children: ReactNode }) => {
  // A foreground application counts as a modal here, and its own address is withheld so that it
  // isn't taken for a new page.
  const { url, isGuideOpen, isModalOpen } = useSelector(({ router, guide, modal }) => ({
    url: router.route?.isForegroundApp ? undefined : router.url,
    isGuideOpen: guide.open,
    isModalOpen: modal.context !== '@modal/context-none' || !!router.route?.isForegroundApp,
  }));
  const { layoutSize, isMobileLayout } = useLayoutSize();
  // The menu moves into the page's column when the layout is mobile, or when the open guide takes
  // up room in anything smaller than `XLARGE`.
  const isMenuInline = isMobileLayout || (isGuideOpen && layoutSize !== 'XLARGE');
  useGuideShortcuts(isGuideOpen, isModalOpen);
  const isGuideShown = useSelector(selectIsGuideShown);
  // Beside the guide a dialog doesn't hold the focus, and Tab mustn't lead under its backdrop.
  const isCovered = isGuideShown && isModalOpen;

  const [layout, storeLayout] = useState<Layout>({});
  // Its identity must stay stable, because pages list it as an effect dependency: a new function
  // on each render would run their effects and set the state endlessly. Each call replaces all
  // three parts, so whatever is left out disappears.
  const setLayout = useCallback(
    (title?: string, menu?: ReactNode, appMenu?: ReactNode) => storeLayout({ title, menu, appMenu }),
    [],
  );
  const context = useMemo(() => ({ ...layout, isMenuInline, setLayout }), [layout, isMenuInline, setLayout]);

  // Another page starts at its top; the same one keeps its place under a foreground application.
  const area = useRef<HTMLElement>(null);
  const shownUrl = useRef(url);
  // The ref starts at the first address, so mounting doesn't scroll. Going from `/accounts` to a
  // foreground application gives undefined and leaves the ref alone; coming back finds `/accounts`
  // again and keeps the place, while `/settings` scrolls to the top. A layout effect does this
  // before the browser paints, so the new page isn't seen at the old offset.
  useLayoutEffect(() => {
    if (!url || url === shownUrl.current) return;
    shownUrl.current = url;
    area.current?.scrollTo(0, 0);
  }, [url]);

  const { title, menu, appMenu } = layout;
  return (
    <div className={styles.frame}>
      <PageHead title={title} />
      <DiscoveryProgress />
      <div className={styles.contents} inert={isCovered}>
        <NavigationBar />
      </div>
      <LayoutContext value={context}>
        <div className={styles.body}>
          <div className={styles.contents} inert={isCovered}>
            {menu && !isMenuInline && <MenuSecondary>{menu}</MenuSecondary>}
            <div className={styles.column}>
              <main ref={area} className={styles.area} data-test="@app">
                {isMenuInline && menu}
                {appMenu}
                <div className={styles.page}>{children}</div>
              </main>
            </div>
          </div>
          {isGuideShown && <GuideColumn isBesideModal={isModalOpen} />}
        </div>
      </LayoutContext>
    </div>
  );
};
