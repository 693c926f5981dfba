import { useEffect } from 'react';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { loadSignIn } from './signIn/lazyScreens.ts';

const PRELOAD_AFTER_MS = 10_000;

/**
 * Fetches the lock screen and the screens that work offline once the first screen is up. On a plain-http shop
 * address no service worker holds their scripts, and the server that has them may be gone when they are needed.
 */
export function usePreloadOfflineScreens(): void {
  useEffect(() => {
    const loaders = [loadSignIn, ...PAGE_ROUTES.filter((route) => route.worksOffline).map((route) => route.load)];
    const timer = setTimeout(() => void Promise.allSettled(loaders.map((load) => load())), PRELOAD_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
}
