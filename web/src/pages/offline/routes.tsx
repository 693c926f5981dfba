/*
 * Registers the offline bills page and marks it as working offline.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/offline-bills', () => import('./OfflineBillsPage.tsx'), 'OfflineBillsPage', { worksOffline: true }),
];
