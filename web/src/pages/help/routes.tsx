/*
 * Declares the help page's route and loads the page on demand.
 */
import { pageRoute, type PageRoute } from '#platform/routes.ts';

export const routes: PageRoute[] = [pageRoute('/help', () => import('./HelpPage.tsx'), 'HelpPage')];
