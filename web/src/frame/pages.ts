import { useCallback, useState } from 'react';
import { type Location, useLocation, useNavigationType } from 'react-router';
import { randomUuid } from '#platform/uuid.ts';

export interface Page {
  id: string;
  place: Location;
  /** How many forms there are half-typed. */
  begun: number;
  hasWaited: boolean;
}

export const newPage = (place: Location): Page => ({ id: randomUuid(), place, begun: 0, hasWaited: false });

function goTo(pages: Page[], place: Location, isReplaced: boolean): Page[] {
  const isFor = (page: Page) => page.place.pathname === place.pathname;
  const waiting = pages.slice(0, -1);
  const left = pages.at(-1);
  const isHeld = left !== undefined && left.begun > 0;
  // A page that changes its own address replaces it. A link to other records begins anew.
  const isSame = isHeld || isReplaced || left?.place.search === place.search;
  if (left && isFor(left) && isSame) return [...waiting, { ...left, place }];
  // The record that a form has saved takes its place, as "/transfers/1" does that of "/transfers/new".
  const isSaved = isReplaced && place.pathname.startsWith(left?.place.pathname.replace(/new$/, '') ?? '');
  if (isHeld && !isSaved) waiting.push({ ...left, hasWaited: true });
  const found = waiting.findLast((page) => isFor(page) && ['', page.place.search].includes(place.search));
  return [...waiting.filter((page) => page !== found), found ? { ...found, place } : newPage(place)];
}

export type ChangePage = (id: string, changed: (page: Page) => Page) => void;

/** The last is the one that the address asks for. On the others, which wait out of sight, something is half-typed. */
export function usePages(): [Page[], ChangePage] {
  const location = useLocation();
  const isReplaced = useNavigationType() === 'REPLACE';
  const [{ at, pages }, setState] = useState(() => ({ at: location, pages: [newPage(location)] }));
  if (at !== location) setState({ at: location, pages: goTo(pages, location, isReplaced) });
  const change = useCallback<ChangePage>((id, changed) => {
    setState((state) => ({ ...state, pages: state.pages.map((page) => (page.id === id ? changed(page) : page)) }));
  }, []);
  return [pages, change];
}
