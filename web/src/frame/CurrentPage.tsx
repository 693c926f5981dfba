/*
 * Draws the pages that usePages holds: the last is shown, and those before it stay mounted but
 * hidden. Each is routed by its own stored place, not by the live address, so a waiting page keeps
 * its content while the address moves on. Through KeptPageContext the content reports work it has
 * begun, which goes back into the same list.
 */
import { memo, useLayoutEffect, useMemo, useState } from 'react';
import { type Location, useRoutes } from 'react-router';
import { KeptPageContext } from '#ui/keptPage.ts';
import { useCursorPlace } from './cursorPlace.ts';
import { InDocument } from './InDocument.tsx';
import { holdQueries } from './lockedWork.ts';
import { NotFoundPage } from './NotFoundPage.tsx';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { type ChangePage, newPage, type Page, usePages } from './pages.ts';
import { Screen } from './Screen.tsx';

/**
 * The last entry catches whatever no other route here matches, the standalone paths included.
 */
const ROUTES = [...PAGE_ROUTES.filter((route) => !route.standalone), { path: '*', element: <NotFoundPage /> }];

/** What the address asks for, and behind it the pages that wait. */
export function CurrentPage() {
  const [pages, change] = usePages();
  return pages.map((page) => <PageScreen key={page.id} {...page} shown={page === pages.at(-1)} change={change} />);
}

interface Props extends Page {
  shown: boolean;
  change: ChangePage;
}

const PageScreen = memo(function PageScreen({ id, place, begun, hasWaited, shown, change }: Props) {
  // Made once per page, so the functions keep their identity. They hand change an updater, so they
  // never work from an old count.
  const [steps] = useState(() => {
    const count = (more: number) => change(id, (page) => ({ ...page, begun: page.begun + more }));
    return {
      // Two holders bring begun to 2, and it is back at 0 once both have called the function they
      // got. Each must call it once only.
      keep() {
        count(1);
        return () => count(-1);
      },
      startAfresh: () => change(id, (page) => newPage(page.place)),
    };
  });
  const mayClear = hasWaited && begun > 0;
  const kept = useMemo(() => ({ ...steps, mayClear }), [steps, mayClear]);
  useLayoutEffect(() => (shown ? undefined : holdQueries()), [shown]);
  const noteField = useCursorPlace(shown);
  return (
    <InDocument shown={shown}>
      <KeptPageContext value={kept}>
        <div style={{ display: 'contents' }} onFocus={noteField}>
          <Screen>
            <Routed place={place} />
          </Screen>
        </div>
      </KeptPageContext>
    </InDocument>
  );
});

const Routed = ({ place }: { place: Location }) => useRoutes(ROUTES, place);
