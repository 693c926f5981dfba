/*
 * Draws the row of tabs fixed to the bottom edge of the screen. The bar works out one active path
 * for the address and tells each tab whether it is the one, so a tab never looks at the address
 * itself. The bar lies over the page, and AppLayout keeps the room for it free.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { Link, useLocation } from 'react-router';
import { useT } from '#platform/messages.ts';
import { activeTabPath, TAB_BAR_HEIGHT, useVisibleTabs, type BottomTab } from '#topics/navigation/tabs.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { FitText } from './FitText.tsx';

function TabLink({ tab, current }: { tab: BottomTab; current: boolean }) {
  const t = useT();
  const Icon = current ? tab.activeIcon : tab.icon;
  // With replace, going through three tabs leaves one history entry instead of three, so Back does
  // not walk through them. The zero basis and minimum width keep tabs equally wide whatever their
  // labels, which FitText shrinks from 12px to fit.
  return (
    <ButtonBase
      component={Link}
      to={tab.path}
      replace
      aria-current={current ? 'page' : undefined}
      sx={{
        flex: '1 1 0',
        minWidth: 0,
        height: TAB_BAR_HEIGHT,
        px: 0.25,
        flexDirection: 'column',
        gap: 0.25,
        color: current ? 'primary.main' : 'text.secondary',
      }}
    >
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          width: 56,
          height: 30,
          borderRadius: '15px',
          bgcolor: current ? THEME_COLOURS.chipFill : undefined,
        }}
      >
        <Icon />
      </Box>
      <FitText text={t(tab.label)} largest={12} weight={current ? 700 : 500} />
    </ButtonBase>
  );
}

export function BottomTabBar() {
  const t = useT();
  const tabs = useVisibleTabs();
  // If this matches no visible tab's path, no tab is marked.
  const currentPath = activeTabPath(tabs, useLocation().pathname);
  return (
    <Box
      component="nav"
      aria-label={t('nav.tabsLabel')}
      sx={{
        position: 'fixed',
        inset: 'auto 0 0',
        zIndex: 'appBar',
        display: 'flex',
        pb: 'env(safe-area-inset-bottom)',
        bgcolor: 'background.paper',
        borderTop: 1,
        borderColor: 'divider',
        displayPrint: 'none',
      }}
    >
      {tabs.map((tab) => (
        <TabLink key={tab.path} tab={tab} current={tab.path === currentPath} />
      ))}
    </Box>
  );
}
