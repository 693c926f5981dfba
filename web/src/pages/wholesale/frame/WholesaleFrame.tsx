/*
 * Puts a scrolling row of section links above a wholesale screen, or shows a notice instead of
 * both while the shop's wholesale line is off. The path alone decides which chip is current. That
 * chip carries `aria-current`, which the scroll effect then looks for in the page to bring it into
 * view.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { useEffect, useRef, type ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { useWholesaleRights } from './rights.ts';
import { WholesaleLineOffNotice } from './WholesaleErrorBox.tsx';

/**
 * A `key` also forms the label's message key, and 'newBill' and 'bills' are tested by name in
 * `NavChips`, so renaming one means changing those places too.
 */
const WHOLESALE_NAV_CHIPS = [
  { key: 'parties', to: '/wholesale/parties' },
  { key: 'newBill', to: '/wholesale/invoices/new' },
  { key: 'bills', to: '/wholesale/invoices' },
  { key: 'orders', to: '/wholesale/orders' },
  { key: 'challans', to: '/wholesale/challans' },
  { key: 'cheques', to: '/wholesale/cheques' },
  { key: 'cartons', to: '/wholesale/cartons' },
  { key: 'cutSizes', to: '/wholesale/cut-sizes' },
  { key: 'agents', to: '/wholesale/agents' },
  { key: 'reports', to: '/wholesale/reports' },
] as const;

const LEAD_PX = 24;

/** Stands around every wholesale screen: the chips of the section, or a notice while the line is off. */
export function WholesaleFrame({ children }: { children: ReactNode }) {
  // Only an explicit false counts: while the shop's lines are not known yet, the screen is shown.
  if (useCurrentShopLines()?.wholesale === false) return <WholesaleLineOffNotice />;
  return (
    <>
      <NavChips />
      {children}
    </>
  );
}

function NavChips() {
  const t = useT();
  const { create } = useWholesaleRights();
  const { pathname } = useLocation();
  const row = useRef<HTMLElement>(null);

  useEffect(() => {
    const chip = row.current?.querySelector<HTMLElement>('[aria-current]');
    // A chip at 300 px scrolls the row to 276, and one at 10 px to 0. `offsetLeft` counts from the
    // row only because the row has `position: 'relative'`.
    if (chip) row.current?.scrollTo({ left: Math.max(0, chip.offsetLeft - LEAD_PX) });
  }, [pathname]);

  return (
    <Box
      ref={row}
      component="nav"
      aria-label={t('wholesale.title')}
      sx={{
        position: 'relative',
        display: 'flex',
        gap: 1,
        overflowX: 'auto',
        scrollbarWidth: 'thin',
        py: 0.5,
        mb: 1.5,
      }}
    >
      {WHOLESALE_NAV_CHIPS.filter(({ key }) => create || key !== 'newBill').map(({ key, to }) => {
        // The new-bill screen lies under the path of the bills, so that chip lights for its own path only.
        const current = pathname === to || (key !== 'bills' && pathname.startsWith(`${to}/`));
        // `/wholesale/orders/5` lights the orders chip; the slash in the test keeps out paths that
        // merely begin with the same letters.
        return (
          <Chip
            key={key}
            clickable
            component={Link}
            to={to}
            role="link"
            label={t(`wholesale.nav.${key}`)}
            aria-current={current ? 'page' : undefined}
            color={current ? 'primary' : 'default'}
            variant={current ? 'filled' : 'outlined'}
            sx={[{ height: 36, flexShrink: 0 }, current ? { fontWeight: 700 } : { bgcolor: 'background.paper' }]}
          />
        );
      })}
    </Box>
  );
}
