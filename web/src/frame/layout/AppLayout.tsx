/*
 * Builds the frame around each page: navigation, top bar and the main area that holds the
 * children. A screen with a tab bar has no drawer; otherwise the drawer is fixed from 1200px of
 * width and below that slides in when the top bar's menu button is pressed. The frame also starts
 * the work that goes on whatever page is shown: watching the connection, refreshing queries on
 * socket events and adopting the shop's language.
 */
import Box from '@mui/material/Box';
import Drawer from '@mui/material/Drawer';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useEffect, useLayoutEffect, useState, type ReactNode } from 'react';
import { useLocation } from 'react-router';
import { mastersQuery } from '#platform/masters.ts';
import { adoptLanguage } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { TAB_BAR_HEIGHT, useIsTabBarScreen } from '#topics/navigation/tabs.ts';
import { useWatchConnection } from '#topics/offline/watcher.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { BottomTabBar } from './BottomTabBar.tsx';
import { DrawerContent } from './DrawerContent.tsx';
import { TopBar } from './TopBar.tsx';

const NAV_DRAWER_WIDTH = 256;
const TAB_BAR_SPACE = `calc(${TAB_BAR_HEIGHT}px + env(safe-area-inset-bottom))`;
const DRAWER_PAPER = {
  width: NAV_DRAWER_WIDTH,
  border: 0,
  bgcolor: THEME_COLOURS.brownDark,
  color: THEME_COLOURS.white,
};
const ABOVE_TAB_BAR = { xs: `calc(${TAB_BAR_SPACE} + 16px)`, sm: `calc(${TAB_BAR_SPACE} + 24px)` };

/** Toasts and sticky bars read `--mirvo-tabbar` to stay above the tab bar. */
function usePublishTabBarSpace(shown: boolean): void {
  // A layout effect sets the variable before the browser paints, so sticky parts do not jump after
  // the first picture.
  useLayoutEffect(() => {
    const publish = (space: string) => document.documentElement.style.setProperty('--mirvo-tabbar', space);
    publish(shown ? TAB_BAR_SPACE : '0px');
    // Without this reset, a screen drawn after the frame is gone would still leave room for a tab
    // bar.
    return () => publish('0px');
  }, [shown]);
}

export function AppLayout({ children }: { children: ReactNode }) {
  const drawerIsPermanent = useMediaQuery('(min-width:1200px)', { noSsr: true });
  const hasTabBar = useIsTabBarScreen();
  const [drawerOpen, setDrawerOpen] = useState(false);
  const shop = useCurrentShop().data;
  const sessionShopName = useSession((session) => session.shop?.name);
  // The fetched shop's name wins, so a renamed shop shows its new name; the session's name fills
  // in until the shop has loaded.
  const shopName = shop?.name ?? sessionShopName ?? '';
  const { pathname } = useLocation();

  usePublishTabBarSpace(hasTabBar);
  useWatchConnection();
  // Query keys match by their beginning, so ['approvals'] also reaches the bell's ['approvals',
  // 'PENDING', 'count'] in TopBar.
  useInvalidateOnSocketEvents({
    'approval.requested': [['approvals']],
    'approval.decided': [['approvals']],
    'shop.updated': [['shop'], mastersQuery.queryKey],
  });
  // Does nothing until the shop has loaded, and runs again when a refetch brings a changed shop.
  useEffect(() => {
    if (shop) adoptLanguage(shop.settings.language);
  }, [shop]);
  // Scrolls before the paint, so a new page is not first seen at the old page's position. Only the
  // path counts: a change in the query string leaves the scroll alone.
  useLayoutEffect(() => {
    window.scrollTo(0, 0);
  }, [pathname]);

  const closeDrawer = () => setDrawerOpen(false);
  return (
    <Box sx={{ display: 'flex', minHeight: '100dvh' }}>
      {!hasTabBar && (
        <Drawer
          variant={drawerIsPermanent ? 'permanent' : 'temporary'}
          open={drawerOpen}
          onClose={closeDrawer}
          slotProps={{ paper: { sx: DRAWER_PAPER } }}
          sx={{ width: drawerIsPermanent ? NAV_DRAWER_WIDTH : undefined, flexShrink: 0, displayPrint: 'none' }}
        >
          <DrawerContent shopName={shopName} onChoose={closeDrawer} />
        </Drawer>
      )}
      <Box sx={{ flexGrow: 1, minWidth: 0, display: 'flex', flexDirection: 'column' }}>
        <TopBar shopName={shopName} onMenu={drawerIsPermanent || hasTabBar ? undefined : () => setDrawerOpen(true)} />
        <Box
          component="main"
          sx={{
            flexGrow: 1,
            width: '100%',
            maxWidth: 1600,
            mx: 'auto',
            p: { xs: 1.5, sm: 2, md: 3 },
            pb: hasTabBar ? ABOVE_TAB_BAR : undefined,
          }}
        >
          {children}
        </Box>
      </Box>
      {hasTabBar && <BottomTabBar />}
    </Box>
  );
}
