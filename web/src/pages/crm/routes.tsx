/*
 * Maps the addresses of the customer relations pages to their components and registers the
 * customer panels. Importing this module is enough to do both.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';
import { registerCustomerPanels } from '#topics/customers/panelRegistry.ts';
import { CRM_CUSTOMER_PANELS } from './panels/crmPanels.ts';

// Runs as a side effect of loading the module, so the panels are known once the routes have been
// imported.
registerCustomerPanels(CRM_CUSTOMER_PANELS);

/**
 * Each page is given as an import function plus the name of its export; the two must match,
 * because pages are named exports and not defaults.
 */
export const routes: PageRoute[] = [
  pageRoute('/customers/sizes-due', () => import('./family/KidsSizeDuePage.tsx'), 'KidsSizeDuePage'),
  pageRoute('/lost-sales', () => import('./lostSales/LostSalesPage.tsx'), 'LostSalesPage'),
  pageRoute('/special-orders', () => import('./specialOrders/SpecialOrdersPage.tsx'), 'SpecialOrdersPage'),
  pageRoute('/special-orders/new', () => import('./specialOrders/NewSpecialOrderPage.tsx'), 'NewSpecialOrderPage'),
  pageRoute('/special-orders/:id', () => import('./specialOrders/SpecialOrderPage.tsx'), 'SpecialOrderPage'),
  pageRoute('/schools', () => import('./schools/SchoolsPage.tsx'), 'SchoolsPage'),
  pageRoute('/schools/:id', () => import('./schools/SchoolPage.tsx'), 'SchoolPage'),
];
