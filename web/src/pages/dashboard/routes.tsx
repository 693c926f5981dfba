/*
 * Serves the dashboard at the root path, loaded on demand.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/', () => import('./DashboardPage.tsx'), 'DashboardPage')];
