import { QueryObserver } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useHref, useLocation, useNavigate } from 'react-router';
import { holdPlaceIn } from '#hands/comeBack.ts';
import { goOnIn, letCursorFollow, placesByLayer } from '#hands/cursor.ts';
import { layerOf } from '#hands/keyTargets.ts';
import { letGo } from '#hands/typeAhead.ts';
import { awaitedInFront } from '#hands/waits.ts';
import { queryClient } from '#platform/queryClient.ts';
import { sessionStore } from '#platform/session.ts';

const AFTER_PIN_MS = 700;

/**
 * A hidden page watches no query, and one that nobody watches is soon dropped, with the form that is drawn from it. Pages
 * may have been hidden before.
 */
export function holdQueries(): () => void {
  const stops = queryClient
    .getQueryCache()
    .findAll({ predicate: (query) => query.isActive() || query.gcTime > 0 })
    .map(({ options, queryKey }) =>
      new QueryObserver(queryClient, { ...options, queryKey, enabled: false }).subscribe(() => undefined),
    );
  return () => stops.forEach((stop) => stop());
}

// A press of Back on the lock screen would take the hidden page, and all that is typed there, away. The router begins
// to listen only when it is first drawn, so it never hears of what this stops.
window.addEventListener('popstate', (event) => {
  if (sessionStore.getState().locked) event.stopImmediatePropagation();
});

/** Leads the browser back to the address of the hidden page, which the router still takes to be the current one. */
function useRestoreAddress(): void {
  const navigate = useNavigate();
  const location = useLocation();
  const address = useHref(location);
  const restore = useEffectEvent(() => {
    if ((window.location.hash || '#/') !== address) void navigate(location, { state: location.state });
  });
  useLayoutEffect(() => () => restore(), []);
}

/** For a component that shows while the application is locked and hidden. */
export function useHoldHiddenWork(): void {
  useRestoreAddress();
  useLayoutEffect(() => {
    const release = holdQueries();
    return () => {
      release();
      // No page heard what other devices changed meanwhile.
      void queryClient.invalidateQueries({ refetchType: 'none' });
    };
  }, []);
}

/**
 * The lock opens at the PIN's last digit. The Enter of a person who ends it so would press whatever has the cursor again.
 * One that follows an entry, such as a pair scanned meanwhile, is for that.
 */
function dropEnterAfterPin(): () => void {
  function stop() {
    window.removeEventListener('keydown', drop, { capture: true });
    window.removeEventListener('input', stop, { capture: true });
  }
  function drop(event: KeyboardEvent) {
    stop();
    if (event.key !== 'Enter') return;
    event.preventDefault();
    event.stopPropagation();
  }
  window.addEventListener('keydown', drop, { capture: true });
  window.addEventListener('input', stop, { capture: true });
  setTimeout(stop, AFTER_PIN_MS);
  return stop;
}

interface Place {
  top: number;
  layers: HTMLElement[];
  focus: Element | null;
  putBack: () => void;
  /** All that was there, if an answer was awaited: what this has brought since keeps the cursor. */
  before: WeakSet<Element> | null;
}

/** Brings the page back where it was, with the cursor in the same field, or where an answer has led it since. */
export function useKeepPlace(): void {
  const place = useRef<Place>(null);
  function goBack() {
    const focus = place.current?.focus;
    const { activeElement } = document;
    if (!(focus instanceof HTMLElement) || focus === activeElement) return;
    // In a dialog the cursor is never nowhere: the lock has closed a question over it.
    if (focus === document.body && activeElement instanceof HTMLElement && !layerOf(activeElement))
      activeElement.blur();
    goOnIn(focus);
    // A dialog that was hidden begins at its top.
    if (layerOf(focus)) focus.scrollIntoView({ block: 'nearest' });
    place.current?.putBack();
    if (place.current?.before) letCursorFollow();
  }
  useLayoutEffect(() => {
    const stopDropping = place.current && dropEnterAfterPin();
    if (place.current) window.scrollTo(0, place.current.top);
    // Each dialog, and each list in it, remembers where the cursor comes from.
    const { layers = [], focus = null } = place.current ?? {};
    if ([...layers, focus].some(layerOf)) layers.forEach((field) => field.focus({ preventScroll: true }));
    goBack();
    return () => {
      stopDropping?.();
      const before = awaitedInFront().has('answer') ? new WeakSet(document.querySelectorAll('*')) : null;
      // The next to type may be somebody else.
      letGo();
      const focus = document.activeElement;
      const layers = placesByLayer().filter((field) => field !== focus);
      place.current = { top: window.scrollY, layers, focus, putBack: holdPlaceIn(focus), before };
      // A scan would otherwise still reach the field until the browser notices that it is hidden.
      if (focus instanceof HTMLElement) focus.blur();
    };
  }, []);
  // A dialog behind a question has taken the cursor by now, as when it first showed.
  useEffect(() => {
    const { activeElement } = document;
    if (!activeElement || place.current?.before?.has(activeElement) !== false) goBack();
  }, []);
}
