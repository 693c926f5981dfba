/*
 * Lists the report pages, each imported only when its route is opened.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

/**
 * React Router ranks a fixed segment above :code, so "gst" is not taken for a report code.
 */
export const routes: PageRoute[] = [
  pageRoute('/reports', () => import('./ReportsHomePage.tsx'), 'ReportsHomePage'),
  pageRoute('/reports/gst', () => import('./gst/GstReturnsPage.tsx'), 'GstReturnsPage'),
  pageRoute('/reports/:code', () => import('./ReportPage.tsx'), 'ReportPage'),
];
