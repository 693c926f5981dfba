/*
 * Registers the `/imports` page, whose module is loaded by a dynamic import.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/imports', () => import('./ImportsPage.tsx'), 'ImportsPage')];
