import { useLocation, useRoutes } from 'react-router';
import { DeclaredRoutes } from '#topics/navigation/declaredRoutes.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { useAutoLock } from './autoLock.ts';
import { AppLayout } from './layout/AppLayout.tsx';
import { useKeepPlace } from './lockedWork.ts';
import { NotFoundPage } from './NotFoundPage.tsx';
import { useOwnerPinNeed } from './ownerPin.ts';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { usePreloadOfflineScreens } from './preload.ts';
import { Screen } from './Screen.tsx';
import { OwnerPinSetup } from './signIn/lazyScreens.ts';

const ROUTES = [...PAGE_ROUTES.filter((route) => !route.standalone), { path: '*', element: <NotFoundPage /> }];
const DECLARED_PATHS = PAGE_ROUTES.map((route) => route.path);

function CurrentPage() {
  const { pathname } = useLocation();
  return <Screen key={pathname}>{useRoutes(ROUTES)}</Screen>;
}

/** A constant, so that the news which `SignedInApp` waits for does not draw the whole frame again. */
const APPLICATION = (
  <AppLayout>
    <DeclaredRoutes value={DECLARED_PATHS}>
      <CurrentPage />
    </DeclaredRoutes>
  </AppLayout>
);

export function SignedInApp() {
  const ownerPin = useOwnerPinNeed();
  useAutoLock(ownerPin.isSet);
  useKeepPlace();
  usePreloadOfflineScreens();

  if (ownerPin.checking) return <LoadingBlock />;
  if (ownerPin.needed)
    return (
      <Screen>
        <OwnerPinSetup onDone={ownerPin.markSet} />
      </Screen>
    );
  return APPLICATION;
}
