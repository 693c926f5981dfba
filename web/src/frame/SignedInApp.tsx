/*
 * Decides what a signed-in person meets: a loading block while the need for an owner PIN is
 * checked, then the PIN setup if it is needed, and otherwise the application. The hooks for
 * locking, keeping the place and preloading stand above these returns, so they run in all three
 * cases.
 */
import { DeclaredRoutes } from '#topics/navigation/declaredRoutes.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { useAutoLock } from './autoLock.ts';
import { CurrentPage } from './CurrentPage.tsx';
import { AppLayout } from './layout/AppLayout.tsx';
import { useKeepPlace } from './lockedWork.ts';
import { useOwnerPinNeed } from './ownerPin.ts';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { usePreloadOfflineScreens } from './preload.ts';
import { Screen } from './Screen.tsx';
import { OwnerPinSetup } from './signIn/lazyScreens.ts';

const DECLARED_PATHS = PAGE_ROUTES.map((route) => route.path);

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
