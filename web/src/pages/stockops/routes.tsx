/*
 * Maps the stock tools' URL paths to their pages. Each page sits behind a dynamic `import()`, so
 * its code loads when that function is called and not together with this table.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/**
 * The last argument names the export to take from the module, as a plain string: renaming
 * `SeasonsPage` in its own file means changing it here too.
 */
export const routes: PageRoute[] = [
  pageRoute('/stock/audit', () => import('./audit/StockAuditsPage.tsx'), 'StockAuditsPage'),
  pageRoute('/stock/audit/:id', () => import('./audit/StockAuditPage.tsx'), 'StockAuditPage'),
  pageRoute('/transfers', () => import('./transfers/TransfersPage.tsx'), 'TransfersPage'),
  pageRoute('/transfers/new', () => import('./transfers/NewTransferPage.tsx'), 'NewTransferPage'),
  pageRoute('/transfers/:id', () => import('./transfers/TransferDetailPage.tsx'), 'TransferDetailPage'),
  pageRoute('/labels', () => import('./labels/LabelsPage.tsx'), 'LabelsPage'),
  pageRoute('/stock/model', () => import('./model/ModelStockPage.tsx'), 'ModelStockPage'),
  pageRoute('/reorder', () => import('./reorder/ReorderPage.tsx'), 'ReorderPage'),
  pageRoute('/stock/seasons', () => import('./seasons/SeasonsPage.tsx'), 'SeasonsPage'),
  pageRoute('/stock/dead', () => import('./dead/DeadStockPage.tsx'), 'DeadStockPage'),
  pageRoute('/stock/bulk-edit', () => import('./bulk/BulkEditPage.tsx'), 'BulkEditPage'),
];
