import { Activity, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { HashRouter, matchRoutes, useLocation, useNavigate } from 'react-router';
import { endVisit } from '#platform/pageVisit.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useSession } from '#platform/session.ts';
import { matchNavItem } from '#topics/navigation/menu.ts';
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
  const { staff, can } = useCurrentStaffRights();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const last = useRef({ shopId, staffId: staff?.id });
  const followHandOver = useEffectEvent(() => {
    const isNextShop = last.current.shopId && last.current.shopId !== shopId;
    const isNextPerson = staff && last.current.staffId && last.current.staffId !== staff.id;
    const right = matchNavItem(NAV_ITEMS, pathname)?.perm;
    if (isNextShop || (isNextPerson && right && !can(...right))) void navigate('/', { replace: true });
    last.current = { shopId, staffId: staff?.id ?? last.current.staffId };
  });
  useEffect(() => followHandOver(), [shopId, staff?.id]);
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
