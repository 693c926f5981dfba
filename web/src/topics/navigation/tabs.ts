/*
 * Decides which tabs the bottom bar shows and which of them is lit. The candidates are filtered by
 * rights and business lines, cut to a fixed number, and closed with the More tab. The lines come
 * from the loaded shop or, before that, from a copy kept in device storage, which is refreshed
 * whenever lines are loaded. The lit tab is then looked up among the tabs that remained, so it
 * depends on the same filtering.
 */
import type { ShopLines } from '@mirvo/domain/api/shop.ts';
import { BUSINESS_LINES } from '@mirvo/domain/shopSettings.ts';
import AccountBalanceWalletIcon from '@mui/icons-material/AccountBalanceWallet';
import AccountBalanceWalletOutlinedIcon from '@mui/icons-material/AccountBalanceWalletOutlined';
import AssignmentIcon from '@mui/icons-material/Assignment';
import AssignmentOutlinedIcon from '@mui/icons-material/AssignmentOutlined';
import BuildIcon from '@mui/icons-material/Build';
import BuildOutlinedIcon from '@mui/icons-material/BuildOutlined';
import GridViewOutlinedIcon from '@mui/icons-material/GridViewOutlined';
import GridViewRoundedIcon from '@mui/icons-material/GridViewRounded';
import HomeIcon from '@mui/icons-material/Home';
import HomeOutlinedIcon from '@mui/icons-material/HomeOutlined';
import Inventory2Icon from '@mui/icons-material/Inventory2';
import Inventory2OutlinedIcon from '@mui/icons-material/Inventory2Outlined';
import PeopleAltIcon from '@mui/icons-material/PeopleAlt';
import PeopleAltOutlinedIcon from '@mui/icons-material/PeopleAltOutlined';
import PointOfSaleIcon from '@mui/icons-material/PointOfSale';
import PointOfSaleOutlinedIcon from '@mui/icons-material/PointOfSaleOutlined';
import PrecisionManufacturingIcon from '@mui/icons-material/PrecisionManufacturing';
import PrecisionManufacturingOutlinedIcon from '@mui/icons-material/PrecisionManufacturingOutlined';
import StoreIcon from '@mui/icons-material/Store';
import StoreOutlinedIcon from '@mui/icons-material/StoreOutlined';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useEffect } from 'react';
import { isRecord } from '#platform/record.ts';
import { useCurrentStaffRights, type StaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { deviceStorage } from '#platform/storage.ts';
import { coversPath } from './menu.ts';
import type { NavItem } from './navItems.ts';

/**
 * `when` and `perm` must both allow the tab; leaving either out means no such condition.
 */
export interface BottomTab extends Pick<NavItem, 'path' | 'label' | 'icon' | 'perm'> {
  activeIcon: NavItem['icon'];
  when?: (lines: ShopLines) => boolean;
  /** Further paths under which the tab counts as current. */
  also?: string[];
}

export const TAB_BAR_HEIGHT = 64;
/**
 * With all rights a retail shop has Home, Bill, Stock, Customers and Udhaar to offer, so Udhaar is
 * cut.
 */
const TABS_BEFORE_MORE = 4;
const LINES_KEY = 'mirvo.lines';
const DEFAULT_TAB_LINES: ShopLines = { retail: true, wholesale: false, production: false, repair: false };

/** In order of priority. */
const BOTTOM_TABS: BottomTab[] = [
  { path: '/', label: 'nav.tabHome', icon: HomeOutlinedIcon, activeIcon: HomeIcon },
  {
    path: '/billing/new',
    label: 'nav.tabBill',
    icon: PointOfSaleOutlinedIcon,
    activeIcon: PointOfSaleIcon,
    perm: ['billing', 'create'],
    when: (on) => on.retail,
    also: ['/billing', '/invoices'],
  },
  {
    path: '/wholesale/parties',
    label: 'nav.tabParties',
    icon: StoreOutlinedIcon,
    activeIcon: StoreIcon,
    perm: ['wholesale', 'view'],
    // Retail takes precedence: in a shop with both lines, Bill keeps the place and wholesale
    // screens light More.
    when: (on) => on.wholesale && !on.retail,
  },
  {
    path: '/wholesale/orders',
    label: 'nav.tabOrders',
    icon: AssignmentOutlinedIcon,
    activeIcon: AssignmentIcon,
    perm: ['wholesale', 'view'],
    // Gives way to production as well, so that Parties, Karkhana and Stock fit beside Home.
    when: (on) => on.wholesale && !on.retail && !on.production,
    also: ['/wholesale'],
  },
  {
    path: '/production/orders',
    label: 'nav.tabKarkhana',
    icon: PrecisionManufacturingOutlinedIcon,
    activeIcon: PrecisionManufacturingIcon,
    perm: ['production', 'view'],
    when: (on) => on.production && !on.retail,
    also: ['/production'],
  },
  {
    path: '/repair',
    label: 'nav.tabRepair',
    icon: BuildOutlinedIcon,
    activeIcon: BuildIcon,
    perm: ['repair', 'view'],
    when: (on) => on.repair && !on.retail && !on.wholesale && !on.production,
  },
  {
    path: '/stock',
    label: 'nav.tabStock',
    icon: Inventory2OutlinedIcon,
    activeIcon: Inventory2Icon,
    perm: ['stock', 'view'],
  },
  {
    path: '/customers',
    label: 'nav.tabCustomers',
    icon: PeopleAltOutlinedIcon,
    activeIcon: PeopleAltIcon,
    perm: ['customers', 'view'],
  },
  {
    path: '/udhaar',
    label: 'nav.tabUdhaar',
    icon: AccountBalanceWalletOutlinedIcon,
    activeIcon: AccountBalanceWalletIcon,
    perm: ['udhaar', 'view'],
  },
];

export const MORE_TAB: BottomTab = {
  path: '/more',
  label: 'nav.more',
  icon: GridViewOutlinedIcon,
  activeIcon: GridViewRoundedIcon,
};

/**
 * Starts from a copy so that the defaults stay unchanged. A stored line counts as on only if it is
 * exactly `true`, and a line missing from storage keeps its default. With nothing usable stored,
 * the result is retail alone.
 */
function cachedShopLines(): ShopLines {
  const stored = deviceStorage.getJson(LINES_KEY);
  const lines = { ...DEFAULT_TAB_LINES };
  for (const line of BUSINESS_LINES) if (isRecord(stored) && line in stored) lines[line] = stored[line] === true;
  return lines;
}

export function visibleTabs(lines: ShopLines, can: StaffRights['can']): BottomTab[] {
  // Filtering comes before the cut, so a tab that is refused frees its place for the next in
  // priority.
  const allowed = BOTTOM_TABS.filter((tab) => (!tab.perm || can(...tab.perm)) && (!tab.when || tab.when(lines)));
  return [...allowed.slice(0, TABS_BEFORE_MORE), MORE_TAB];
}

/** Until the shop has loaded the last known lines decide, so that the bar does not jump at every start. */
export function useVisibleTabs(): BottomTab[] {
  const { can } = useCurrentStaffRights();
  const lines = useCurrentShopLines();
  useEffect(() => {
    // Skipped while the lines are still loading, which keeps the last known ones in storage.
    if (lines) deviceStorage.setJson(LINES_KEY, lines);
  }, [lines]);
  return visibleTabs(lines ?? cachedShopLines(), can);
}

/** A screen that belongs to no visible tab lights the More tab. */
export function activeTabPath(tabs: BottomTab[], path: string): string {
  // A tab's own path is tried on all tabs before any `also` prefix, so a broad prefix such as
  // "/wholesale" cannot take a screen from the tab that names it.
  const own = tabs.find((tab) => coversPath(tab.path, path));
  return (own ?? tabs.find((tab) => tab.also?.some((prefix) => coversPath(prefix, path))) ?? MORE_TAB).path;
}

/**
 * Exact match, unlike `activeTabPath`: "/stock" is a tab path, "/stock/123" is not.
 */
export const isTabPath = (tabs: BottomTab[], path: string): boolean => tabs.some((tab) => tab.path === path);

/**
 * `noSsr` makes the first render use the real width instead of starting with `false`. 839px
 * matches, 840px does not.
 */
export const useIsTabBarScreen = (): boolean => useMediaQuery('(max-width:839.95px)', { noSsr: true });
