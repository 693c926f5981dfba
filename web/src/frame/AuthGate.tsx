import { Activity, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { HashRouter, matchRoutes, useLocation, useNavigate } from 'react-router';
import { endVisit } from '#platform/pageVisit.ts';
import { useSession } from '#platform/session.ts';
import { matchNavItem, useAllowedNavItems } from '#topics/navigation/menu.ts';
import { NAV_ITEMS } from '#topics/navigation/navItems.ts';
import { useHoldHiddenWork } from './lockedWork.ts';
import { PAGE_ROUTES } from './pageRoutes.ts';
import { Screen } from './Screen.tsx';
import { SignedInApp } from './SignedInApp.tsx';
import { SignInScreens } from './signIn/lazyScreens.ts';

const STANDALONE_ROUTES = PAGE_ROUTES.filter((route) => route.standalone);

/** Covers the application, whose work waits for its person, also while this cannot be fetched. */
function LockScreen() {
  useHoldHiddenWork();
  return (
    <Screen>
      <SignInScreens />
    </Screen>
  );
}

/**
 * The address of the last page names what was filtered or opened in its own shop, which the next one doesn't have. It may
 * also name a page that the next person may not see, who would be met by a refusal.
 */
function useFirstPageOfNext(): void {
  const shopId = useSession((session) => session.shop?.id);
  const staffId = useSession((session) => session.staff?.id);
  const allowed = useAllowedNavItems();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const last = useRef({ shopId, staffId });
  const followHandOver = useEffectEvent(() => {
    const isNextShop = last.current.shopId && last.current.shopId !== shopId;
    const isNextPerson = staffId && last.current.staffId && last.current.staffId !== staffId;
    const entry = matchNavItem(NAV_ITEMS, pathname);
    if (isNextShop || (isNextPerson && entry && !allowed.includes(entry))) void navigate('/', { replace: true });
    last.current = { shopId, staffId: staffId ?? last.current.staffId };
  });
  useEffect(() => followHandOver(), [shopId, staffId]);
}

/** The lock hides the application, with all that was typed, from everybody but the person who was at work. */
function GatedApp() {
  const owner = useSession(({ tokens, device, shop, staff }) => (tokens && device ? `${shop?.id} ${staff?.id}` : null));
  const locked = useSession((session) => session.locked);
  useFirstPageOfNext();
  const [openedBy, setOpenedBy] = useState<string | null>(null);
  const opened = locked ? openedBy : owner;
  if (opened !== openedBy) setOpenedBy(opened);

  if (!owner || opened !== owner) return <SignInScreens />;
  return (
    <>
      <Activity key={owner} mode={locked ? 'hidden' : 'visible'}>
        <SignedInApp />
      </Activity>
      {locked && <LockScreen />}
    </>
  );
}

function GatedScreen() {
  const location = useLocation();
  const { pathname } = location;
  useLayoutEffect(() => endVisit, [pathname]);
  const standalone = matchRoutes(STANDALONE_ROUTES, location)?.[0]?.route;
  return <Screen key={standalone?.path}>{standalone?.element ?? <GatedApp />}</Screen>;
}

/** The address is left alone while a sign-in screen shows, so the application opens on the path that was asked for. */
export function AuthGate() {
  return (
    <HashRouter useTransitions={false}>
      <GatedScreen />
    </HashRouter>
  );
}
