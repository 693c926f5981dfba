/*
 * Registers /backup, whose page is loaded through a dynamic import.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/backup', () => import('./BackupPage.tsx'), 'BackupPage')];
