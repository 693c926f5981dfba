import { lazy, useEffect } from 'react';

const PRELOAD_AFTER_MS = 10_000;
const loadSignIn = () => import('./SignInScreens.tsx');

export const SignInScreens = lazy(async () => ({ default: (await loadSignIn()).SignInScreens }));
export const OwnerPinSetup = lazy(async () => ({ default: (await import('./OwnerPinSetup.tsx')).OwnerPinSetup }));

/** Fetched once the first screen is up, so that the counter can still lock after the network has gone. */
export function usePreloadLockScreen(): void {
  useEffect(() => {
    const timer = setTimeout(() => void loadSignIn().catch(() => undefined), PRELOAD_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
}
