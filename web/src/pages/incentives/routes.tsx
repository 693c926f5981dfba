/*
 * Registers the `/incentives` page, whose module is loaded by a dynamic import.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/incentives', () => import('./IncentivesPage.tsx'), 'IncentivesPage')];
