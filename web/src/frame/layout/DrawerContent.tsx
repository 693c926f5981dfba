/*
 * Fills the drawer with the application's name, the shop's name and, below them, the menu in a
 * part that scrolls by itself. The head is there from the first render, while the menu entries and
 * the download card follow in a later one. A choice in the menu is reported through onChoose,
 * which lets the layout close the drawer.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import Typography from '@mui/material/Typography';
import { useDeferredValue } from 'react';
import { useT } from '#platform/messages.ts';
import { AppIcon } from '../AppIcon.tsx';
import { AppDownloadLink } from './AppDownloadLink.tsx';
import { DRAWER_INK } from './drawerInk.ts';
import { SideNav } from './SideNav.tsx';

export function DrawerContent({ shopName, onChoose }: { shopName: string; onChoose: () => void }) {
  const t = useT();
  // The page is drawn first: a scan does not wait for the menu.
  const pageIsDrawn = useDeferredValue(true, false);
  // The deferred value is false on the first render; React then renders again at low priority with
  // true, and only then do the entries mount.
  return (
    <>
      <Box
        component="section"
        aria-label={t('common.appName')}
        sx={{ display: 'flex', alignItems: 'center', gap: 1.5, px: 2, height: 59, flexShrink: 0 }}
      >
        <AppIcon size={34} />
        <Box sx={{ minWidth: 0 }}>
          <Typography sx={{ fontWeight: 700, fontSize: 17, lineHeight: 1.2 }}>{t('common.appName')}</Typography>
          <Typography noWrap sx={{ fontSize: 12, color: DRAWER_INK.faint }}>
            {shopName}
          </Typography>
        </Box>
      </Box>
      <Divider sx={{ borderColor: DRAWER_INK.line }} />
      <Box
        component="nav"
        aria-label={t('common.menu')}
        sx={{
          flexGrow: 1,
          overflowY: 'auto',
          p: 1,
          scrollbarWidth: 'thin',
          scrollbarColor: `${DRAWER_INK.line} transparent`,
        }}
      >
        {pageIsDrawn && (
          <>
            <SideNav onChoose={onChoose} />
            <AppDownloadLink />
          </>
        )}
      </Box>
    </>
  );
}
