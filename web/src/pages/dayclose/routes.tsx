/*
 * Ties the two day-close addresses to dynamically imported pages, whose quoted names must match
 * the components those modules export.
 */
import { entryScreen } from '#platform/ownTab.ts';
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute(
    '/day-close',
    entryScreen(() => import('./DayClosePage.tsx')),
    'DayClosePage',
  ),
  pageRoute('/day-close/:date', () => import('./ClosedDayPage.tsx'), 'ClosedDayPage'),
];
