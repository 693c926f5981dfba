/*
 * Checks path matching against the real menu table and tab choice against the real tab list, so a
 * change to either list can alter the expected values here.
 */
import { expect, test } from 'vitest';
import { matchNavItem } from './menu.ts';
import { NAV_ITEMS } from './navItems.ts';
import { activeTabPath, visibleTabs } from './tabs.ts';

/**
 * Looks for substrings, which works because no line name contains another.
 */
const linesOf = (on: string) => ({
  retail: on.includes('retail'),
  wholesale: on.includes('wholesale'),
  production: on.includes('production'),
  repair: on.includes('repair'),
});
/**
 * Grants every right unless told otherwise; the action that `visibleTabs` also passes is ignored.
 */
const tabsOf = (on: string, can = (_module: string) => true) => visibleTabs(linesOf(on), can);
/**
 * Shortens the keys for comparison: "nav.tabHome" becomes "Home" and "nav.more" becomes "more".
 */
const names = (tabs: { label: string }[]) => tabs.map((tab) => tab.label.replace(/nav\.(tab)?/, '')).join(' ');

test.each([
  ['/', 'nav.dashboard'],
  ['/search', 'nav.search'],
  ['/stock/123', 'nav.stock'],
  ['/stock/audit/7', 'nav.stockAudit'],
  ['/wholesale/invoices/new', 'nav.wsInvoice'],
  ['/stockops', undefined],
  ['/my-pin', undefined],
])('the current entry for %s is %s', (path, label) => {
  expect(matchNavItem(NAV_ITEMS, path)?.label).toBe(label);
});

test.each([
  ['retail wholesale repair', 'Home Bill Stock Customers more'],
  ['wholesale', 'Home Parties Orders Stock more'],
  ['wholesale production', 'Home Parties Karkhana Stock more'],
  ['production', 'Home Karkhana Stock Customers more'],
  ['repair', 'Home Repair Stock Customers more'],
])('a shop running %s has the tabs %s', (lines, tabs) => {
  expect(names(tabsOf(lines))).toBe(tabs);
});

test('tabs without the right give way to later ones', () => {
  // Bill drops out before the cut to four, which makes room for Udhaar.
  expect(names(tabsOf('retail', (module) => module !== 'billing'))).toBe('Home Stock Customers Udhaar more');
  expect(names(tabsOf('retail', () => false))).toBe('Home more');
});

test.each([
  ['retail', '/invoices/5', '/billing/new'],
  ['wholesale', '/wholesale/parties/3', '/wholesale/parties'],
  ['wholesale', '/wholesale/challans', '/wholesale/orders'],
  ['retail wholesale', '/wholesale/challans', '/more'],
])('in a %s shop %s lights the tab %s', (lines, path, tab) => {
  // Challans light Orders through its `also` prefix; with retail on, Orders is hidden and More
  // takes over.
  expect(activeTabPath(tabsOf(lines), path)).toBe(tab);
});
