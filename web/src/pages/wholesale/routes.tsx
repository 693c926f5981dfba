/*
 * Ties each address of the wholesale screens to the page that shows it. A page comes in through a
 * dynamic `import()` inside an arrow function, so its module is fetched when that function is
 * called, not when this table is read. The three addresses that end in `/new` have their loader
 * wrapped in `entryScreen` before `pageRoute` gets it, while lists and single records hand theirs
 * over as it is.
 */
import { entryScreen } from '#platform/ownTab.ts';
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/**
 * `/wholesale/orders/new` also fits the pattern `/wholesale/orders/:id`, with `new` as the id.
 * Each `/new` route stands before its `/:id` one, so even a matcher that takes the first fit opens
 * the entry page.
 */
export const routes: PageRoute[] = [
  pageRoute('/wholesale/parties', () => import('./parties/WholesalePartiesPage.tsx'), 'WholesalePartiesPage'),
  pageRoute('/wholesale/parties/:id', () => import('./parties/WholesalePartyPage.tsx'), 'WholesalePartyPage'),
  pageRoute(
    '/wholesale/invoices/new',
    entryScreen(() => import('./newBill/NewWholesaleBillPage.tsx')),
    'NewWholesaleBillPage',
  ),
  pageRoute('/wholesale/invoices', () => import('./bills/WholesaleBillsPage.tsx'), 'WholesaleBillsPage'),
  pageRoute('/wholesale/invoices/:id', () => import('./bills/WholesaleBillPage.tsx'), 'WholesaleBillPage'),
  pageRoute('/wholesale/orders', () => import('./documents/WholesaleOrdersPage.tsx'), 'WholesaleOrdersPage'),
  pageRoute(
    '/wholesale/orders/new',
    entryScreen(() => import('./documents/NewWholesaleOrderPage.tsx')),
    'NewWholesaleOrderPage',
  ),
  pageRoute('/wholesale/orders/:id', () => import('./documents/WholesaleOrderPage.tsx'), 'WholesaleOrderPage'),
  pageRoute('/wholesale/challans', () => import('./documents/WholesaleChallansPage.tsx'), 'WholesaleChallansPage'),
  pageRoute(
    '/wholesale/challans/new',
    entryScreen(() => import('./documents/NewWholesaleChallanPage.tsx')),
    'NewWholesaleChallanPage',
  ),
  pageRoute('/wholesale/challans/:id', () => import('./documents/WholesaleChallanPage.tsx'), 'WholesaleChallanPage'),
  pageRoute('/wholesale/agents', () => import('./agents/WholesaleAgentsPage.tsx'), 'WholesaleAgentsPage'),
  pageRoute('/wholesale/agents/:id', () => import('./agents/WholesaleAgentPage.tsx'), 'WholesaleAgentPage'),
  pageRoute('/wholesale/cheques', () => import('./money/WholesaleChequesPage.tsx'), 'WholesaleChequesPage'),
  pageRoute('/wholesale/cartons', () => import('./cartons/WholesaleCartonsPage.tsx'), 'WholesaleCartonsPage'),
  pageRoute('/wholesale/cut-sizes', () => import('./cartons/CutSizesPage.tsx'), 'CutSizesPage'),
  pageRoute('/wholesale/reports', () => import('./reports/WholesaleReportsPage.tsx'), 'WholesaleReportsPage'),
];
