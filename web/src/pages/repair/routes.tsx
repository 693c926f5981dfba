/*
 * Pairs the repair addresses with on-demand imports of their pages and the export name to take
 * from them.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/repair', () => import('./RepairJobsPage.tsx'), 'RepairJobsPage'),
  pageRoute('/repair/new', () => import('./intake/NewRepairJobPage.tsx'), 'NewRepairJobPage'),
  pageRoute('/repair/:id', () => import('./job/RepairJobDetailPage.tsx'), 'RepairJobDetailPage'),
];
