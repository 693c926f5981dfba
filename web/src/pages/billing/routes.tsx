import { entryScreen } from '#platform/ownTab.ts';
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute(
    '/billing/new',
    entryScreen(() => import('./newBill/CounterPage.tsx')),
    'CounterPage',
    { worksOffline: true },
  ),
  // A second window that locked itself or renewed the tokens would write its session over the counter's.
  pageRoute('/billing/display', () => import('./display/CustomerDisplayPage.tsx'), 'CustomerDisplayPage', {
    standalone: true,
  }),
  pageRoute('/invoices', () => import('./invoices/InvoiceListPage.tsx'), 'InvoiceListPage'),
  pageRoute('/invoices/:id', () => import('./invoices/InvoiceDetailPage.tsx'), 'InvoiceDetailPage'),
  pageRoute('/estimates', () => import('./estimates/EstimateListPage.tsx'), 'EstimateListPage'),
  pageRoute('/estimates/:id', () => import('./estimates/EstimateDetailPage.tsx'), 'EstimateDetailPage'),
];
