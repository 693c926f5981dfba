/*
 * Wraps a screen so that socket events about production invalidate the section's queries, a notice
 * replaces the screen when the shop's production line is off, and the section's tabs stand above
 * its lists.
 */
import type { ComponentType } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { toOptions } from '#ui/options.ts';
import { TabBar } from '#ui/TabBar.tsx';
import { PRODUCTION_QUERY_ROOT } from '../api.ts';
import { LineOffPanel } from './failures.tsx';

const PRODUCTION_TABS = ['orders', 'materials', 'bom', 'karigars', 'jobwork', 'reports'] as const;

const EVERYTHING = [PRODUCTION_QUERY_ROOT];

/** Keeps a screen behind the business line, up to date, and under the tabs if it is one of the section's lists. */
export function inProductionShell(Screen: ComponentType): ComponentType {
  return function ProductionShell() {
    const t = useT();
    const navigate = useNavigate();
    const { pathname } = useLocation();
    const lines = useCurrentShopLines();
    useInvalidateOnSocketEvents({
      'material.changed': EVERYTHING,
      'production.changed': EVERYTHING,
      'karigar.changed': EVERYTHING,
      'jobwork.changed': EVERYTHING,
    });

    // The hooks all run above this return, so their order holds when the line goes on or off.
    // While `lines` has no value, the screen is shown.
    if (lines && !lines.production) return <LineOffPanel />;
    // '/production/orders/42' gives tab 'orders' and record '42', which hides the tabs;
    // '/production/orders' has no record and keeps them.
    const [, tab = '', record] = pathname.split('/').filter(Boolean);
    return (
      <>
        {!record && (
          <TabBar
            allowScrollButtonsMobile
            value={tab}
            onChange={(chosen) => void navigate(`/production/${chosen}`)}
            options={toOptions(PRODUCTION_TABS, (key) => t(`production.tabs.${key}`))}
          />
        )}
        <Screen />
      </>
    );
  };
}
