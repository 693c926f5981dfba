/*
 * Maps two paths to pages whose modules load on demand, by export name.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [
  pageRoute('/messages', () => import('./MessagesPage.tsx'), 'MessagesPage'),
  pageRoute('/notifications', () => import('./push/NotificationsPage.tsx'), 'NotificationsPage'),
];
