import { Suspense } from 'react';
import { useLocation, useRoutes } from 'react-router';
import type { PageRoute } from '#platform/routes.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { useAutoLock } from './autoLock.ts';
import { ErrorBoundary } from './ErrorBoundary.tsx';
import { AppLayout } from './layout/AppLayout.tsx';
import { NotFoundPage } from './NotFoundPage.tsx';
import { useOwnerPinNeed } from './ownerPin.ts';
import { OwnerPinSetup, usePreloadLockScreen } from './signIn/lazyScreens.ts';

const PAGE_ROUTE_MODULES = import.meta.glob<{ routes?: PageRoute[] }>('../pages/*/routes.tsx', { eager: true });

const PAGE_ROUTES: PageRoute[] = [
  ...Object.values(PAGE_ROUTE_MODULES).flatMap((module) => module.routes ?? []),
  { path: '*', element: <NotFoundPage /> },
];

function CurrentPage() {
  const { pathname } = useLocation();
  const page = useRoutes(PAGE_ROUTES);
  return (
    <ErrorBoundary resetKey={pathname}>
      <Suspense fallback={<LoadingBlock />}>{page}</Suspense>
    </ErrorBoundary>
  );
}

export function SignedInApp() {
  useAutoLock();
  usePreloadLockScreen();
  const ownerPin = useOwnerPinNeed();

  if (ownerPin.checking) return <LoadingBlock />;
  if (ownerPin.needed) return <OwnerPinSetup onDone={ownerPin.markSet} />;
  return (
    <AppLayout>
      <CurrentPage />
    </AppLayout>
  );
}
