import { QueryObserver } from '@tanstack/react-query';
import { useLayoutEffect, useRef } from 'react';
import { queryClient } from '#platform/queryClient.ts';

/** A hidden page watches no query, and one that nobody watches is soon dropped, with the form that is drawn from it. */
function holdQueries(): () => void {
  const stops = queryClient
    .getQueryCache()
    .findAll({ type: 'active' })
    .map(({ options, queryKey }) =>
      new QueryObserver(queryClient, { ...options, queryKey, enabled: false }).subscribe(() => undefined),
    );
  return () => stops.forEach((stop) => stop());
}

/** A press of Back on the lock screen would take the hidden page, and all that is typed there, away. */
function holdAddress(): () => void {
  // Older Safari has no such list of the page's addresses.
  const visited: Navigation | undefined = window.navigation;
  const held = visited?.currentEntry?.key;
  if (!held) return () => undefined;
  function turnBack(event: PopStateEvent) {
    event.stopImmediatePropagation();
    if (held && visited?.currentEntry?.key !== held) visited?.traverseTo(held);
  }
  window.addEventListener('popstate', turnBack, { capture: true });
  return () => window.removeEventListener('popstate', turnBack, { capture: true });
}

/** For a component that shows while the application is locked and hidden. */
export function useHoldHiddenWork(): void {
  useLayoutEffect(() => {
    const releases = [holdQueries(), holdAddress()];
    return () => {
      for (const release of releases) release();
      // No page heard what other devices changed meanwhile.
      void queryClient.invalidateQueries({ refetchType: 'none' });
    };
  }, []);
}

/** Brings the page back where it was, with the cursor in the same field. */
export function useKeepPlace(): void {
  const place = useRef<{ top: number; focus: Element | null } | null>(null);
  useLayoutEffect(() => {
    if (place.current) window.scrollTo(0, place.current.top);
    if (place.current?.focus instanceof HTMLElement) place.current.focus.focus({ preventScroll: true });
    return () => {
      const focus = document.activeElement;
      place.current = { top: window.scrollY, focus };
      // A scan would otherwise still reach the field until the browser notices that it is hidden.
      if (focus instanceof HTMLElement) focus.blur();
    };
  }, []);
}
