/*
 * Registers the More screen, whose code is loaded on demand.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/more', () => import('./MorePage.tsx'), 'MorePage')];
