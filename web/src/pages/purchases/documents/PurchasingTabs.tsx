/*
 * Draws the row of tabs that joins the purchasing pages, and the notice that stands in for a page
 * about cost. The tabs come from one fixed list, less those marked as showing cost when the viewer
 * may not see it. The current page is a plain chip scrolled into view; the others are links.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useCanSeeCost } from '../purchasing.ts';

/**
 * `as const` keeps the paths as literals, which is what limits `current` to a page in this list.
 * The filter asks whether `showsCost` is present and not what it holds, so leave it out on a tab
 * open to everyone.
 */
const TABS = [
  { path: '/purchases', title: 'purchases.title' },
  { path: '/purchase-orders', title: 'purchases.orders.title' },
  { path: '/suppliers', title: 'purchases.suppliers.title' },
  { path: '/suppliers/schemes', title: 'purchases.schemes.title', showsCost: true },
  { path: '/suppliers/consignment', title: 'purchases.consignment.title', showsCost: true },
] as const;

/** On a phone the later tabs lie beyond the edge of the screen. */
function bringIntoView(tab: HTMLElement | null): void {
  // React passes null when the chip goes away. As the function lives outside the component, it is
  // the same ref on each render and does not scroll again each time.
  tab?.scrollIntoView({ block: 'nearest', inline: 'center' });
}

export function PurchasingTabs({ current }: { current: (typeof TABS)[number]['path'] }) {
  const t = useT();
  const seeCost = useCanSeeCost();
  return (
    <Box
      component="nav"
      aria-label={t('purchases.title')}
      sx={{ display: 'flex', gap: 1, overflowX: 'auto', p: 0.5, mx: -0.5, mb: 2 }}
    >
      {TABS.filter((tab) => seeCost || !('showsCost' in tab)).map(({ path, title }) =>
        path === current ? (
          <Chip
            key={path}
            ref={bringIntoView}
            label={t(title)}
            color="primary"
            aria-current="page"
            sx={{ height: 'auto', minHeight: 32 }}
          />
        ) : (
          <Chip
            key={path}
            label={t(title)}
            clickable
            component={Link}
            to={path}
            variant="outlined"
            sx={{ bgcolor: 'background.paper' }}
          />
        ),
      )}
    </Box>
  );
}

/** In place of a page that is all about cost, for those who may not see it. */
export function NoCostAccess({ title }: { title: string }) {
  // Rights are not looked at here; the caller decides when this takes the page's place.
  const t = useT();
  return (
    <>
      <PageHeader title={title} back="/suppliers" />
      <Alert severity="info">{t('purchases.noCostAccess')}</Alert>
    </>
  );
}
