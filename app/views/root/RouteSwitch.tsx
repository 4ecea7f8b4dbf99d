import { Suspense, useMemo } from 'react';
import { getBackgroundRoute } from '../../actions/router/closeModalApp.ts';
import { BundleLoader } from '../../components/common/BundleLoader.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { PAGE_MAP } from './screens.ts';

/**
 * The page of the route, or the one behind a foreground application. It follows the router and not the
 * address, which a refused step back leaves for a moment: the page would lose what was typed into it.
 */
export const RouteSwitch = () => {
  const actions = useActions({ getBackgroundRoute });
  const route = useSelector(({ router }) => router.route, Object.is);
  const shown = useMemo(
    () => (route?.isForegroundApp ? actions.getBackgroundRoute() : route),
    [route, actions],
  );
  const Page = shown && PAGE_MAP[shown.name];
  return <Suspense fallback={<BundleLoader />}>{Page && <Page />}</Suspense>;
};
