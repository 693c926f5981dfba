import {
  Activity,
  type FocusEvent,
  memo,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type Location, useLocation, useRoutes } from 'react-router';
import { holdPlaceIn } from '#hands/comeBack.ts';
import { goOnIn } from '#hands/cursor.ts';
import { type TextField, textFieldOf } from '#hands/keyTargets.ts';
import { randomUuid } from '#platform/uuid.ts';
import { KeptPageContext } from '#ui/keptPage.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { holdQueries } from './lockedWork.ts';
import { NotFoundPage } from './NotFoundPage.tsx';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { Screen } from './Screen.tsx';

const ROUTES = [...PAGE_ROUTES.filter((route) => !route.standalone), { path: '*', element: <NotFoundPage /> }];

interface Page {
  id: string;
  place: Location;
  /** How many forms there are half-typed. */
  begun: number;
  hasWaited: boolean;
}

const newPage = (place: Location): Page => ({ id: randomUuid(), place, begun: 0, hasWaited: false });

/** The last is on screen. The others wait out of sight, since something is half-typed there. */
function goTo(pages: Page[], place: Location): Page[] {
  const isFor = (page: Page) =>
    page.place.pathname === place.pathname && ['', page.place.search].includes(place.search);
  const left = pages.at(-1);
  const isBegun = left !== undefined && left.begun > 0;
  if (isBegun && isFor(left)) return pages;
  const waiting = pages.slice(0, -1);
  if (isBegun) waiting.push({ ...left, hasWaited: true });
  const found = waiting.findLast(isFor);
  if (found) return [...waiting.filter((page) => page !== found), found];
  const isSame = !isBegun && left?.place.pathname === place.pathname;
  return [...waiting, isSame ? { ...left, place } : newPage(place)];
}

type ChangePage = (id: string, changed: (page: Page) => Page) => void;

/** What the address asks for. */
export function CurrentPage() {
  const location = useLocation();
  const [{ at, pages }, setState] = useState(() => ({ at: location, pages: [newPage(location)] }));
  if (at !== location) setState({ at: location, pages: goTo(pages, location) });
  const change = useCallback<ChangePage>(
    (id, changed) =>
      setState((state) => ({ ...state, pages: state.pages.map((page) => (page.id === id ? changed(page) : page)) })),
    [],
  );
  return pages.map((page) => <PageScreen key={page.id} {...page} shown={page === pages.at(-1)} change={change} />);
}

interface Props extends Page {
  shown: boolean;
  change: ChangePage;
}

const PageScreen = memo(function PageScreen({ id, place, begun, hasWaited, shown, change }: Props) {
  const [steps] = useState(() => {
    const count = (more: number) => change(id, (page) => ({ ...page, begun: page.begun + more }));
    return {
      keep() {
        count(1);
        return () => count(-1);
      },
      startAfresh: () => change(id, (page) => newPage(page.place)),
    };
  });
  const mayClear = hasWaited && begun > 0;
  const kept = useMemo(() => ({ ...steps, hasWaited: mayClear }), [steps, mayClear]);
  useLayoutEffect(() => (shown ? undefined : holdQueries()), [shown]);
  const noteField = useCursorPlace(shown);
  return (
    <Activity mode={shown ? 'visible' : 'hidden'}>
      <KeptPageContext value={kept}>
        <div style={{ display: 'contents' }} onFocus={noteField}>
          <Screen>
            <Routed place={place} />
          </Screen>
        </div>
      </KeptPageContext>
    </Activity>
  );
});

/** Gives a page that is shown again the cursor where it last had it. Answers what notes its fields. */
function useCursorPlace(shown: boolean) {
  const narrow = useIsNarrowScreen();
  const lastField = useRef<TextField>(null);
  const putBack = useRef<() => void>(null);
  useEffect(() => {
    if (!shown) putBack.current = holdPlaceIn(lastField.current);
    // On a phone, only a page that opens the keyboard by itself does so again.
    else if (putBack.current && (!narrow || textFieldOf(document.activeElement))) {
      if (lastField.current) goOnIn(lastField.current);
      lastField.current?.scrollIntoView({ block: 'nearest' });
      putBack.current();
    }
    if (shown) putBack.current = null;
  }, [shown, narrow]);
  return ({ target, currentTarget }: FocusEvent) => {
    // The page itself first puts the cursor where it once began. The fields of a dialog are not its own.
    if (!putBack.current && currentTarget.contains(target))
      lastField.current = textFieldOf(target) ?? lastField.current;
  };
}

const Routed = ({ place }: { place: Location }) => useRoutes(ROUTES, place);
