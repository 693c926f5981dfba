import { useCallback, useState } from 'react';
import { type Location, useLocation, useNavigationType } from 'react-router';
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

/** The work of many people, or a bill of many materials: a link that names one of them goes on with what is begun. */
const SHEETS = ['/production/karigars', '/production/materials/purchase'];

function goTo(pages: Page[], place: Location, isReplaced: boolean): Page[] {
  const isFor = (page: Page) => page.place.pathname === place.pathname;
  const waiting = pages.slice(0, -1);
  const left = pages.at(-1);
  const isHeld = left !== undefined && (left.begun > 0 || left.isSaving);
  // A page that changes its own address replaces it. A link to other records begins anew.
  const isSame = isHeld || isReplaced || left?.place.search === place.search;
  if (left && isFor(left) && isSame) return [...waiting, { ...left, place }];
  // Something else may be half-typed beside what is being saved.
  if (isHeld) waiting.push({ ...left, isSaving: left.begun === 0, hasWaited: true });
  const goesOn = ({ place: begunAt }: Page) =>
    SHEETS.includes(place.pathname) || ['', begunAt.search].includes(place.search);
  const found = waiting.findLast((page) => isFor(page) && !page.isSaving && goesOn(page));
  return [...waiting.filter((page) => page !== found), found ? { ...found, place } : newPage(place)];
}

export type ChangePage = (id: string, changed: (page: Page, isShown: boolean) => Page | []) => void;

/** The last is the one that the address asks for. On the others, which wait out of sight, something is half-typed. */
export function usePages(): [Page[], ChangePage] {
  const location = useLocation();
  const isReplaced = useNavigationType() === 'REPLACE';
  const [{ at, pages }, setState] = useState(() => ({ at: location, pages: [newPage(location)] }));
  if (at !== location) setState({ at: location, pages: goTo(pages, location, isReplaced) });
  const change = useCallback<ChangePage>((id, changed) => {
    setState((state) => ({
      ...state,
      pages: state.pages.flatMap((page) => (page.id === id ? changed(page, page === state.pages.at(-1)) : page)),
    }));
  }, []);
  return [pages, change];
}
