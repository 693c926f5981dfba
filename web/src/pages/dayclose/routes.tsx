import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/day-close', () => import('./DayClosePage.tsx'), 'DayClosePage'),
  pageRoute('/day-close/:date', () => import('./ClosedDayPage.tsx'), 'ClosedDayPage'),
];
