import { Suspense } from 'react';
import { HashRouter, matchRoutes, useLocation } from 'react-router';
import { useSession } from '#platform/session.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { SignedInApp } from './SignedInApp.tsx';
import { SignInScreens } from './signIn/lazyScreens.ts';

const STANDALONE_ROUTES = PAGE_ROUTES.filter((route) => route.standalone);

function GatedScreen() {
  const signedIn = useSession(({ tokens, device, locked }) => Boolean(tokens && device && !locked));
  const standalone = matchRoutes(STANDALONE_ROUTES, useLocation())?.[0]?.route.element;
  return standalone ?? (signedIn ? <SignedInApp /> : <SignInScreens />);
}

/** The address is left alone while a sign-in screen shows, so the application opens on the path that was asked for. */
export function AuthGate() {
  return (
    <HashRouter useTransitions={false}>
      <ErrorBoundary>
        <Suspense fallback={<LoadingBlock />}>
          <GatedScreen />
        </Suspense>
      </ErrorBoundary>
    </HashRouter>
  );
}
