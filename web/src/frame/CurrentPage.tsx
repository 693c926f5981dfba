import { Activity, memo, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type Location, useLocation, useNavigationType, useRoutes } from 'react-router';
import { goOnIn } from '#hands/cursor.ts';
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
  unsaved: Set<object>;
  isBack: boolean;
}

const newPage = (place: Location): Page => ({ id: randomUuid(), place, unsaved: new Set(), isBack: false });

/** The last is on screen. The others wait out of sight, since something is half-typed there. */
function goTo(pages: Page[], place: Location, isOver: boolean): Page[] {
  const left = pages.at(-1);
  if (left?.place.pathname === place.pathname) return [...pages.slice(0, -1), { ...left, place }];
  const waiting = pages.filter((page) => page !== left || (page.unsaved.size > 0 && !isOver));
  const found = waiting.findLast(
    (page) => page.place.pathname === place.pathname && ['', page.place.search].includes(place.search),
  );
  return [...waiting.filter((page) => page !== found), found ? { ...found, isBack: true } : newPage(place)];
}

/** What the address asks for. */
export function CurrentPage() {
  const location = useLocation();
  const isReplaced = useNavigationType() === 'REPLACE';
  const [{ at, pages }, setState] = useState(() => ({ at: location, pages: [newPage(location)] }));
  if (at !== location) setState({ at: location, pages: goTo(pages, location, isReplaced) });

  const [startAfresh] = useState(() => (ended: string) => {
    setState((state) => ({
      ...state,
      pages: state.pages.flatMap((page) => {
        if (page.id !== ended) return page;
        return page === state.pages.at(-1) ? newPage(page.place) : [];
      }),
    }));
  });
  return pages.map((page) => (
    <PageScreen key={page.id} page={page} shown={page === pages.at(-1)} startAfresh={startAfresh} />
  ));
}

interface Props {
  page: Page;
  shown: boolean;
  startAfresh: (id: string) => void;
}

const PageScreen = memo(function PageScreen({ page, shown, startAfresh }: Props) {
  const { id, place, unsaved, isBack } = page;
  const kept = useMemo(
    () => ({ unsaved, isBack, startAfresh: () => startAfresh(id) }),
    [unsaved, isBack, startAfresh, id],
  );
  const narrow = useIsNarrowScreen();
  const lastField = useRef<HTMLElement>(null);
  useLayoutEffect(() => (shown ? undefined : holdQueries()), [shown]);
  useEffect(() => {
    if (!shown || narrow || !lastField.current) return;
    goOnIn(lastField.current);
    lastField.current.scrollIntoView({ block: 'nearest' });
  }, [shown, narrow]);
  return (
    <Activity mode={shown ? 'visible' : 'hidden'}>
      <KeptPageContext value={kept}>
        <div style={{ display: 'contents' }} onFocus={({ target }) => void (lastField.current = target)}>
          <Screen>
            <Routed place={place} />
          </Screen>
        </div>
      </KeptPageContext>
    </Activity>
  );
});

const Routed = ({ place }: { place: Location }) => useRoutes(ROUTES, place);
