/*
 * Draws the navigation bar of a page in one of two forms. On an account's sub-routes it is a slim
 * bar with the account's name and balance, shown only when the marker above it is out of view.
 * Elsewhere it is a row of tabs with buttons at the right, where the buttons that don't fit move
 * into a menu. The route's name, kept in the state of `AppNavigation`, decides between the two.
 */
import { Button, cx, Dropdown, Icon, type IconName } from '@orvel/components';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import { isAccountSubRoute } from '../../utils/router/isAccountSubRoute.ts';
import { PanelRow, type PanelWidth } from '../common/NavigationPanel.tsx';
import { AccountFormCloseButton } from './AccountFormCloseButton.tsx';
import { AccountStickyContent } from './AccountStickyContent.tsx';
import styles from './AppNavigation.module.css';

export interface AppNavigationItem {
  /** A tab is the current one on the route of this name. */
  id: string;
  title: ReactNode;
  /** A tab, or a button at the right. */
  position: 'primary' | 'secondary';
  /** In a menu behind the buttons. */
  extra?: boolean;
  icon?: IconName;
  callback(): void;
  'data-test'?: string;
}

interface AppNavigationProps {
  items: AppNavigationItem[];
  /** In the place of the tabs. */
  primaryContent?: ReactNode;
  maxWidth?: PanelWidth;
}

const ItemMenu = ({ items, ...rest }: { items: AppNavigationItem[]; 'data-test': string }) => (
  <Dropdown
    alignMenu="right"
    items={[
      {
        key: 'items',
        options: items.map((item) => ({
          key: item.id,
          label: item.title,
          icon: item.icon,
          'data-test': item['data-test'],
          callback: () => void item.callback(),
        })),
      },
    ]}
    {...rest}
  />
);

/**
 * Both in pixels, and both only used in the sum below: they have to agree with the gap and the
 * menu button's width in the stylesheet, or buttons overlap or vanish too early.
 */
const GAP = 8;
const MENU_WIDTH = 36;

/** How many of the buttons there is room for. The others stay laid out, unseen, so that their widths are known. */
const useFittingCount = (count: number, hasMenu: boolean) => {
  const bar = useRef<HTMLDivElement>(null);
  const tabs = useRef<HTMLDivElement>(null);
  const buttons = useRef<HTMLDivElement>(null);
  // Starts with all of them, until the first measurement corrects it.
  const [fitting, setFitting] = useState(count);

  // A layout effect, so that the count is corrected before the browser paints and no overfull bar
  // flashes up. A changed number of buttons runs it again, to observe the new elements.
  useLayoutEffect(() => {
    // The order matters: `measure` reads the widths back by position, the bar first, then the
    // tabs, then one for each button.
    const parts = [bar.current!, tabs.current!, ...buttons.current!.children] as HTMLElement[];
    const measure = () => {
      const [whole, taken, ...widths] = parts.map(({ offsetWidth }) => offsetWidth);
      let room = whole! - taken!;
      // Uses up `room` with each call, so it has to be called once per button and from left to
      // right. The last button needs no space kept for a menu, unless there is one anyway.
      const fits = (width: number, isLast: boolean) => {
        room -= width + GAP;
        return room >= (isLast && !hasMenu ? 0 : MENU_WIDTH);
      };
      // With a bar of 400, tabs of 200 and buttons of 90 and 80, the room is 200. The first button
      // leaves 102, enough for a menu. The second leaves 14: as the last one without a menu it
      // fits, and the count is 2; with a menu it would need 36, and the count is 1.
      const first = widths.slice(0, count).findIndex((width, index) => !fits(width, index === count - 1));
      setFitting(first < 0 ? count : first);
    };
    // Watches each part as well as the bar, since a translated text or a loaded font can widen a
    // button while the bar keeps its size.
    const observer = new ResizeObserver(measure);
    for (const part of parts) observer.observe(part);
    measure();
    return () => observer.disconnect();
  }, [count, hasMenu]);
  return { bar, tabs, buttons, fitting };
};

const ItemBar = ({
  items,
  primaryContent,
  maxWidth,
  routeName,
}: AppNavigationProps & { routeName?: string }) => {
  const secondary = items.filter(({ position }) => position === 'secondary');
  const extra = secondary.filter((item) => item.extra);
  const main = secondary.filter((item) => !item.extra);
  const { bar, tabs, buttons, fitting } = useFittingCount(main.length, extra.length > 0);
  // Buttons without room come first, then the entries that are in the menu anyway. In the bar such
  // a button stays hidden and disabled and gives up its `data-test`, so that the menu entry alone
  // carries it.
  const inMenu = [...main.slice(fitting), ...extra];

  return (
    <div className={styles.bar}>
      <PanelRow maxWidth={maxWidth}>
        <div ref={bar} className={styles.items}>
          <div ref={tabs} className={styles.tabs}>
            {primaryContent ??
              items
                .filter(({ position }) => position === 'primary')
                .map((item) => (
                  <button
                    key={item.id}
                    type="button"
                    className={styles.tab}
                    aria-current={item.id === routeName ? 'page' : undefined}
                    data-test={item['data-test']}
                    onClick={() => item.callback()}
                  >
                    {item.icon && <Icon icon={item.icon} size={18} color="currentColor" />}
                    {item.title}
                  </button>
                ))}
          </div>
          <div className={styles.secondary}>
            <div ref={buttons} className={styles.buttons}>
              {main.map((item, index) => (
                <Button
                  key={item.id}
                  variant={item.id === 'wallet-coinmarket-buy' ? 'primary' : 'secondary'}
                  className={cx(index >= fitting && styles.hidden)}
                  isDisabled={index >= fitting}
                  data-test={index < fitting ? item['data-test'] : undefined}
                  onClick={() => item.callback()}
                >
                  {item.title}
                </Button>
              ))}
            </div>
            {inMenu.length > 0 && <ItemMenu items={inMenu} data-test="@wallet/menu/extra-dropdown" />}
          </div>
        </div>
      </PanelRow>
    </div>
  );
};

/** Keeps the account in view once the panel above has been scrolled away. */
const AccountBar = ({ maxWidth, routeName }: { maxWidth?: PanelWidth; routeName: string }) => {
  const account = useSelector(({ wallet }) => wallet.selectedAccount.account, Object.is);
  const panelEnd = useRef<HTMLDivElement>(null);
  const [isShown, setIsShown] = useState(false);
  // Watches an empty element that is rendered whether or not the bar is shown. Several changes may
  // arrive in one batch, and only the last tells the present state.
  useEffect(() => {
    const observer = new IntersectionObserver((entries) => setIsShown(!entries.at(-1)?.isIntersecting));
    observer.observe(panelEnd.current!);
    return () => observer.disconnect();
  }, []);
  return (
    <>
      <div ref={panelEnd} className={styles.panelEnd} />
      <div className={styles.anchor}>
        {isShown && (
          <div className={cx(styles.bar, styles.floating)} data-test="@wallet/menu/sticky">
            <PanelRow maxWidth={maxWidth}>
              <div className={styles.items}>
                <AccountStickyContent account={account} routeName={routeName} />
                <AccountFormCloseButton />
              </div>
            </PanelRow>
          </div>
        )}
      </div>
    </>
  );
};

/** The bar between the pages of an account or of the settings. It stays at the top while they scroll. */
export const AppNavigation = (props: AppNavigationProps) => {
  // Under a foreground application the bar stays as it was.
  const pageName = useSelector(({ router: { route } }) => (route?.isForegroundApp ? undefined : route?.name));
  // Remembers the last page's name for as long as `pageName` is undefined, under a foreground
  // application or before there is a route.
  const [routeName, setRouteName] = useState(pageName);
  // Set during rendering, which makes React render again at once, without first showing the old
  // bar. The comparison keeps this from looping.
  if (pageName && pageName !== routeName) setRouteName(pageName);
  return routeName && isAccountSubRoute(routeName) ? (
    <AccountBar maxWidth={props.maxWidth} routeName={routeName} />
  ) : (
    <ItemBar {...props} routeName={routeName} />
  );
};
