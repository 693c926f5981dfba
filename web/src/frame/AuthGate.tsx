import { Suspense } from 'react';
import { HashRouter } from 'react-router';
import { useSession } from '#platform/session.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';
import { SignedInApp } from './SignedInApp.tsx';
import { SignInScreens } from './signIn/lazyScreens.ts';

/** The address is left alone while a sign-in screen shows, so the application opens on the path that was asked for. */
export function AuthGate() {
  const signedIn = useSession(({ tokens, device, locked }) => Boolean(tokens && device && !locked));
  return (
    <HashRouter useTransitions={false}>
      <ErrorBoundary>
        <Suspense fallback={<LoadingBlock />}>{signedIn ? <SignedInApp /> : <SignInScreens />}</Suspense>
      </ErrorBoundary>
    </HashRouter>
  );
}
