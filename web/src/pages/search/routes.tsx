/*
 * Registers the search screen at /search and loads its code on demand.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/search', () => import('./SearchPage.tsx'), 'SearchPage')];
