/*
 * Maps the paths of the claims pages to functions that import their modules on demand, along with
 * the name of the export to show.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/claims', () => import('./ClaimsListPage.tsx'), 'ClaimsListPage'),
  pageRoute('/claims/new', () => import('./newClaim/NewClaimPage.tsx'), 'NewClaimPage'),
  pageRoute('/claims/suppliers', () => import('./supplierSide/SupplierClaimsPage.tsx'), 'SupplierClaimsPage'),
  pageRoute('/claims/:id', () => import('./detail/ClaimDetailPage.tsx'), 'ClaimDetailPage'),
];
