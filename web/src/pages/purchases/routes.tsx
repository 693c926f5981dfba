/*
 * Maps the addresses for purchases, purchase orders and suppliers to their pages, each imported
 * only when needed. Two of the entry pages are also wrapped as entry screens.
 */
import { entryScreen } from '#platform/ownTab.ts';
import { type PageRoute, pageRoute } from '#platform/routes.ts';

/**
 * The last argument repeats the name the module exports, so renaming a page component means
 * changing it here too. Fixed addresses such as /purchases/new and /suppliers/schemes stand before
 * the :id route of the same depth, which would otherwise fit them as well.
 */
export const routes: PageRoute[] = [
  pageRoute('/purchases', () => import('./bills/PurchasesListPage.tsx'), 'PurchasesListPage'),
  pageRoute(
    '/purchases/new',
    entryScreen(() => import('./receipt/PurchaseEntryPage.tsx')),
    'PurchaseEntryPage',
  ),
  pageRoute('/purchases/returns/new', () => import('./returns/PurchaseReturnEntryPage.tsx'), 'PurchaseReturnEntryPage'),
  pageRoute(
    '/purchases/returns/:id',
    () => import('./returns/PurchaseReturnDetailPage.tsx'),
    'PurchaseReturnDetailPage',
  ),
  pageRoute('/purchases/:id', () => import('./bills/PurchaseDetailPage.tsx'), 'PurchaseDetailPage'),
  pageRoute('/purchase-orders', () => import('./orders/PurchaseOrdersListPage.tsx'), 'PurchaseOrdersListPage'),
  pageRoute(
    '/purchase-orders/new',
    entryScreen(() => import('./orders/PurchaseOrderEntryPage.tsx')),
    'PurchaseOrderEntryPage',
  ),
  pageRoute('/purchase-orders/:id', () => import('./orders/PurchaseOrderDetailPage.tsx'), 'PurchaseOrderDetailPage'),
  pageRoute('/suppliers', () => import('./suppliers/SuppliersListPage.tsx'), 'SuppliersListPage'),
  pageRoute('/suppliers/schemes', () => import('./schemes/SupplierSchemesPage.tsx'), 'SupplierSchemesPage'),
  pageRoute('/suppliers/consignment', () => import('./consignment/ConsignmentPage.tsx'), 'ConsignmentPage'),
  pageRoute('/suppliers/:id', () => import('./suppliers/SupplierDetailPage.tsx'), 'SupplierDetailPage'),
];
