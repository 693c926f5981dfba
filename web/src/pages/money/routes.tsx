/*
 * Ties each money path to its page, which is imported on demand. The last argument has to match
 * the export name in that module.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/daybook', () => import('./DayBookPage.tsx'), 'DayBookPage'),
  pageRoute('/expenses', () => import('./ExpensesPage.tsx'), 'ExpensesPage'),
  pageRoute('/opening-balances', () => import('./OpeningBalancesPage.tsx'), 'OpeningBalancesPage'),
  pageRoute('/bank-reco', () => import('./BankReconciliationPage.tsx'), 'BankReconciliationPage'),
];
