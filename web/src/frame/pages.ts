import { useCallback, useState } from 'react';
import { type Location, useLocation } from 'react-router';
import { randomUuid } from '#platform/uuid.ts';

export interface Page {
  id: string;
  place: Location;
  /** How many forms there are half-typed. */
  begun: number;
  /** Whoever comes back meanwhile begins another entry. If the save fails, this one is there again. */
  isSaving: boolean;
  hasWaited: boolean;
}

export const newPage = (place: Location): Page => ({
  id: randomUuid(),
  place,
  begun: 0,
  isSaving: false,
  hasWaited: false,
});

function goTo(pages: Page[], place: Location): Page[] {
  const isFor = (page: Page) =>
    !page.isSaving && page.place.pathname === place.pathname && ['', page.place.search].includes(place.search);
  const left = pages.at(-1);
  const isBegun = left !== undefined && (left.begun > 0 || left.isSaving);
  if (isBegun && isFor(left)) return pages;
  const waiting = pages.slice(0, -1);
  if (isBegun) waiting.push({ ...left, hasWaited: true });
  const found = waiting.findLast(isFor);
  if (found) return [...waiting.filter((page) => page !== found), found];
  const isSame = !isBegun && left?.place.pathname === place.pathname;
  return [...waiting, isSame ? { ...left, place } : newPage(place)];
}

/** `at` is the present address, if the page is on screen. */
export type ChangePage = (id: string, changed: (page: Page, at: Location | null) => Page | []) => void;

/** The last is the one that the address asks for. The others wait out of sight, since something is half-typed there. */
export function usePages(): [Page[], ChangePage] {
  const location = useLocation();
  const [{ at, pages }, setState] = useState(() => ({ at: location, pages: [newPage(location)] }));
  if (at !== location) setState({ at: location, pages: goTo(pages, location) });
  const change = useCallback<ChangePage>((id, changed) => {
    setState((state) => ({
      ...state,
      pages: state.pages.flatMap((page) =>
        page.id === id ? changed(page, page === state.pages.at(-1) ? state.at : null) : page,
      ),
    }));
  }, []);
  return [pages, change];
}
