/*
 * Draws the bar at the top of each page, with the shop's name and the buttons that fit the screen
 * and the person's rights. At its start stands a menu button if the layout has a drawer to open;
 * on a screen with a tab bar it is the application's icon on a tab's own page and a back button
 * elsewhere. Approvals waiting for an answer are counted here and shown on the bell.
 */
import type { ApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import ArrowBackIcon from '@mui/icons-material/ArrowBack';
import LockOutlinedIcon from '@mui/icons-material/LockOutlined';
import MenuIcon from '@mui/icons-material/Menu';
import NotificationsOutlinedIcon from '@mui/icons-material/NotificationsOutlined';
import SearchIcon from '@mui/icons-material/Search';
import AppBar from '@mui/material/AppBar';
import Badge from '@mui/material/Badge';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useLocation, useNavigate } from 'react-router';
import { apiGet } from '#platform/http.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useSession } from '#platform/session.ts';
import { isTabPath, MORE_TAB, useIsTabBarScreen, useVisibleTabs } from '#topics/navigation/tabs.ts';
import { OfflineChip } from '#topics/offline/OfflineChip.tsx';
import { useGoBack } from '#ui/goBack.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { AppIcon } from '../AppIcon.tsx';
import { InstallButton } from '../InstallButton.tsx';
import { BarButton } from './BarButton.tsx';
import { AccountMenu, LanguageMenu } from './BarMenus.tsx';

/**
 * MORE_TAB's path is handed over as the place to go. The bar gives this button the path as its
 * key, so each new path mounts a fresh one and neither hook state nor focus carries over.
 */
function BackButton() {
  const t = useT();
  const goBack = useGoBack();
  return (
    <BarButton label={t('common.back')} edge="start" onClick={() => goBack(MORE_TAB.path)}>
      <ArrowBackIcon />
    </BarButton>
  );
}

function ApprovalsBell() {
  const t = useT();
  const navigate = useNavigate();
  // The count is asked for again each minute, besides the refresh that AppLayout starts on
  // approval events, so a missed event is made up for. Until the first answer it is 0.
  const { data: waiting = 0 } = useQuery({
    queryKey: ['approvals', 'PENDING', 'count'],
    // The whole list is fetched and only its length kept. A failed request counts as 0 instead of
    // an error, so the badge disappears and a press leads to the notifications.
    queryFn: () =>
      apiGet<ApprovalRequest[]>('/approvals', { status: 'PENDING' }).then(
        (list) => list.length,
        () => 0,
      ),
    refetchInterval: 60_000,
  });
  // With 2 waiting, the badge shows 2 and a press opens the approvals; with 0, MUI hides the badge
  // and the press opens the notifications.
  return (
    <BarButton
      label={t('common.notifications')}
      onClick={() => void navigate(waiting > 0 ? '/approvals' : '/notifications')}
    >
      <Badge badgeContent={waiting} color="secondary">
        <NotificationsOutlinedIcon />
      </Badge>
    </BarButton>
  );
}

interface Props {
  shopName: string;
  /** Given only while there is a drawer to open. */
  onMenu?: () => void;
}

export function TopBar({ shopName, onMenu }: Props) {
  const t = useT();
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const { can } = useCurrentStaffRights();
  const lock = useSession((session) => session.lock);
  // A narrow screen has no room for the language menu and the lock button. The account menu then
  // lists the languages, and its entry for switching the user runs the same lock.
  const compact = useIsNarrowScreen();
  const hasTabBar = useIsTabBarScreen();
  const onTab = isTabPath(useVisibleTabs(), pathname);

  // The bell is mounted only for those who may approve, so nobody else's device sends its repeated
  // request. The search button is left out on the search page itself.
  return (
    <AppBar position="sticky" elevation={0} sx={{ displayPrint: 'none' }}>
      <Box
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: { sm: 0.5 },
          height: { xs: 56, sm: 60 },
          pl: { xs: 1.5, sm: 2, md: 3 },
          pr: { xs: 0.5, sm: 1.5 },
        }}
      >
        {onMenu && (
          <BarButton label={t('common.menu')} edge="start" onClick={onMenu}>
            <MenuIcon />
          </BarButton>
        )}
        {hasTabBar && (onTab ? <AppIcon size={30} /> : <BackButton key={pathname} />)}
        <Typography
          noWrap
          sx={{ flex: '1 1 0', ml: hasTabBar && onTab ? 1 : 0, fontWeight: 700, fontSize: { xs: 16, sm: 18 } }}
        >
          {shopName}
        </Typography>
        <OfflineChip />
        <InstallButton compact={compact} />
        {pathname !== '/search' && (
          <BarButton label={t('nav.search')} onClick={() => void navigate('/search')}>
            <SearchIcon />
          </BarButton>
        )}
        {can('approvals', 'approve') && <ApprovalsBell />}
        {!compact && <LanguageMenu />}
        {!compact && (
          // The cursor stays where the person goes on after the lock.
          <BarButton label={t('common.lock')} onMouseDown={(event) => event.preventDefault()} onClick={lock}>
            <LockOutlinedIcon />
          </BarButton>
        )}
        <AccountMenu withLanguages={compact} />
      </Box>
    </AppBar>
  );
}
