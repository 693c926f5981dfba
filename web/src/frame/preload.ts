import { useEffect } from 'react';
import { matchRoutes } from 'react-router';
import { queryClient } from '#platform/queryClient.ts';
import { shopSnapshotQuery } from '#topics/billing/useShopOrSnapshot.ts';
import { preloadOfflineCatalogue } from '#topics/offline/catalogue.ts';
import { loadApproval } from './approval/lazyDialog.ts';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { loadSignIn } from './signIn/lazyScreens.ts';

const PRELOAD_AFTER_MS = 2000;
const FIRST_SCREEN_WAIT_MS = 500;

/** Lets the frame and the screen at the page's address be drawn in one go, unless what they need is slow in coming. */
export async function preloadFirstScreen(): Promise<void> {
  const route = matchRoutes(PAGE_ROUTES, location.hash.slice(1) || '/')?.[0]?.route;
  const shop = queryClient.prefetchQuery(shopSnapshotQuery);
  if (route?.worksOffline) preloadOfflineCatalogue();
  // Otherwise the browser asks for it only once there is text, and then lays that out twice.
  document.fonts.load('1em "Inter Variable"').catch(() => undefined);
  const patience = new Promise((resolve) => setTimeout(resolve, FIRST_SCREEN_WAIT_MS));
  // The screen tries again when it is drawn, and reports the failure there.
  await Promise.race([Promise.all([route?.load(), shop]), patience]).catch(() => undefined);
}

/**
 * Fetches the lock screen, the approval dialog and the screens that work offline once the first screen is up. On a plain-http shop
 * address no service worker holds their scripts, and the server that has them may be gone when they are needed.
 */
export function usePreloadOfflineScreens(): void {
  useEffect(() => {
    const loaders = [
      loadSignIn,
      loadApproval,
      ...PAGE_ROUTES.filter((route) => route.worksOffline).map((route) => route.load),
    ];
    const timer = setTimeout(() => void Promise.allSettled(loaders.map((load) => load())), PRELOAD_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
}
