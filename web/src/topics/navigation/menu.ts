import { useMemo } from 'react';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useShopLineFilter } from '#platform/shop.ts';
import { NAV_ITEMS, type NavItem } from './navItems.ts';

export interface NavGroup {
  name: NavItem['group'];
  items: NavItem[];
}

/** The entries that the staff member's rights and the shop's business lines allow. */
export function useAllowedNavItems(): NavItem[] {
  const { can, special } = useCurrentStaffRights();
  const lineIsOn = useShopLineFilter();
  return useMemo(
    () =>
      NAV_ITEMS.filter(
        (item) => (!item.perm || can(...item.perm)) && (!item.special || special(item.special)) && lineIsOn(item),
      ),
    [can, special, lineIsOn],
  );
}

export function groupNavItems(items: NavItem[]): NavGroup[] {
  const names = new Set(items.map((item) => item.group));
  return [...names].map((name) => ({ name, items: items.filter((item) => item.group === name) }));
}

/** "/stock" covers "/stock/123" but not "/stockops"; the home page covers only itself. */
export const coversPath = (prefix: string, path: string): boolean =>
  path === prefix || (prefix !== '/' && path.startsWith(`${prefix}/`));

/** The entry that is current for a path: the longest of those that cover it. */
export function matchNavItem(items: NavItem[], path: string): NavItem | undefined {
  return items.filter((item) => coversPath(item.path, path)).sort((a, b) => b.path.length - a.path.length)[0];
}
