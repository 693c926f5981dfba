/*
 * Maps the stock addresses to their pages, each imported only when its loader runs.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/**
 * The string after each loader must match an export of that module. `new`, `find`, `alerts` and
 * `opening` also fit `/stock/:id`, so they have to win over it.
 */
export const routes: PageRoute[] = [
  pageRoute('/stock', () => import('./list/StockListPage.tsx'), 'StockListPage'),
  pageRoute('/stock/new', () => import('./form/ArticleFormPage.tsx'), 'ArticleFormPage'),
  pageRoute('/stock/find', () => import('./find/StockFindPage.tsx'), 'StockFindPage'),
  pageRoute('/stock/alerts', () => import('./alerts/StockAlertsPage.tsx'), 'StockAlertsPage'),
  pageRoute('/stock/opening', () => import('./counts/OpeningStockPage.tsx'), 'OpeningStockPage'),
  pageRoute('/stock/:id/edit', () => import('./form/ArticleFormPage.tsx'), 'ArticleFormPage'),
  pageRoute('/stock/:id', () => import('./article/ArticleDetailPage.tsx'), 'ArticleDetailPage'),
];
