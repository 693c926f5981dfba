/*
 * Maps the production paths to their pages, each loaded on demand and wrapped in the section's
 * shell. framed builds a loader that fetches the shell and the page module, picks the page by its
 * export name and hands the wrapped component to pageRoute. The paths '/production' and
 * '/production/orders' open the same page.
 */
import type { ComponentType } from 'react';
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/** A route whose screen stands in the section's frame, which loads with it. */
function framed<Name extends string>(
  path: string,
  load: () => Promise<Record<NoInfer<Name>, ComponentType>>,
  name: Name,
): PageRoute {
  async function loadFramed() {
    // Both imports start at once, so the wait is that of the slower one. If either fails, the
    // whole load is rejected.
    const [{ inProductionShell }, screens] = await Promise.all([import('./kit/ProductionShell.tsx'), load()]);
    return { Screen: inProductionShell(screens[name]) };
  }
  // 'Screen' must match the key that loadFramed returns. NoInfer makes `name` alone decide the
  // type, so a module without that export fails type checking.
  return pageRoute(path, loadFramed, 'Screen');
}

export const routes: PageRoute[] = [
  framed('/production', () => import('./orders/ProductionOrdersPage.tsx'), 'ProductionOrdersPage'),
  framed('/production/orders', () => import('./orders/ProductionOrdersPage.tsx'), 'ProductionOrdersPage'),
  framed('/production/orders/new', () => import('./orders/NewProductionOrderPage.tsx'), 'NewProductionOrderPage'),
  framed('/production/orders/:id', () => import('./order/ProductionOrderPage.tsx'), 'ProductionOrderPage'),
  framed('/production/materials', () => import('./materials/RawMaterialsPage.tsx'), 'RawMaterialsPage'),
  framed('/production/materials/purchase', () => import('./purchase/MaterialPurchasePage.tsx'), 'MaterialPurchasePage'),
  framed('/production/materials/:id', () => import('./materials/RawMaterialPage.tsx'), 'RawMaterialPage'),
  framed('/production/bom', () => import('./bom/BomListPage.tsx'), 'BomListPage'),
  framed('/production/bom/:articleId', () => import('./bom/BomEditorPage.tsx'), 'BomEditorPage'),
  framed('/production/karigars', () => import('./karigars/KarigarsPage.tsx'), 'KarigarsPage'),
  framed('/production/karigars/:id', () => import('./karigars/KarigarPage.tsx'), 'KarigarPage'),
  framed('/production/jobwork', () => import('./jobWork/JobWorkListPage.tsx'), 'JobWorkListPage'),
  framed('/production/jobwork/new', () => import('./jobWork/NewJobWorkPage.tsx'), 'NewJobWorkPage'),
  framed('/production/jobwork/:id', () => import('./jobWork/JobWorkPage.tsx'), 'JobWorkPage'),
  framed('/production/reports', () => import('./reports/ProductionReportsPage.tsx'), 'ProductionReportsPage'),
];
